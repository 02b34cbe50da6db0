/** Making and publishing a mini-app. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  miniApp_publishMessage: (app) => `Publication de la mini-application : ${app}`,
  miniApp_requiredMessage: "Remplissez ce champ",
  miniApp_deleteConfirmation: "Voulez-vous vraiment supprimer cette mini-application ?",
  miniApp_publishConfirmation:
    "Voulez-vous vraiment publier l'application ? En dehors du réseau de test, les frais sont de 50.",
  miniApp_yesButton: "Oui",
  miniApp_noButton: "Non",
  miniApp_deleteSuccessMessage: "La mini-application est supprimée.",
  miniApp_deleteErrorMessage: "L'application n'a pas été supprimée. Réessayez plus tard.",
  miniApp_loadErrorMessage: "L'application ne s'est pas chargée. Réessayez plus tard.",
  miniApp_foreignMessage: "Seul l'auteur de cette application peut l'ouvrir ici.",
  miniApp_installErrorMessage: "L'application n'a pas été installée. Réessayez.",
  miniApp_editErrorMessage: "L'application n'a pas été modifiée. Réessayez plus tard.",
  miniApp_guideLink: "Guide des mini-applications de Corvella",
  miniApp_supportLinkText: "Demander de l'aide",
  miniApp_iconAltText: "Icône de l'application",
  miniApp_iconErrorMessage: "L'icône ne s'est pas chargée. Vérifiez que le fichier est accessible sur votre domaine :",
  miniApp_publishButton: "Publier",
  miniApp_publishWaits: "Votre application est en cours de publication. Cela prend quelques minutes.",
  miniApp_editWaits: "Vos modifications sont en route. Cela prend quelques minutes.",
  miniApp_editSuccessMessage: "Vos modifications sont enregistrées.",
  miniApp_editButton: "Modifier",
  miniApp_deleteButton: "Supprimer",
  miniApp_authorLabel: "Auteur",
  miniApp_permissionsLabel: "Autorisations",
  miniApp_idLabel: "ID",
  miniApp_linkLabel: "Lien",
  miniApp_goToAppLinkText: "Ouvrir l'application",
  miniApp_descriptionUnavailable: "Pas de description",
  miniApp_editTitle: "Modifier l'application",
  miniApp_saveButton: "Enregistrer",
  miniApp_cancelButton: "Annuler",
  miniApp_importManifestError:
    "Nous n'avons pas pu lire le manifeste de l'application. Vérifiez que `b_manifest.json` est accessible sur son domaine et arrive avec des en-têtes CORS (`Access-Control-Allow-Origin`), et que le navigateur fait confiance au certificat du domaine.",
  miniApp_importIconError:
    "L'icône de l'application n'a pas pu être lue. Le fichier `b_icon.png` manque peut-être ou n'est pas accessible.",
  miniApp_brokenManifestError:
    "Le manifeste de l'application est abîmé. Vérifiez que `b_manifest.json` est du JSON valide.",
  miniApp_brokenPermissionsError:
    "Les autorisations du manifeste sont vides ou incorrectes. Vérifiez comment elles sont écrites.",
  miniApp_missingIdError: "L'ID de l'application manque dans le manifeste. Remplissez le champ `id`.",
  miniApp_missingNameError: "Le nom de l'application manque dans le manifeste. Remplissez le champ `name`.",
  miniApp_missingResourcesError:
    "Nous n'avons pas pu charger le manifeste de l'application ou son icône. Vérifiez que les deux sont dans son dossier.",
  miniApp_missingVersionError: "La version de l'application manque dans le manifeste. Remplissez le champ `version`.",
  miniApp_missingDescriptionEnError:
    "La description de l'application en anglais manque dans la section `descriptions`.",
  miniApp_missingScopeError: "Le `scope` manque dans le manifeste. Donnez une valeur `scope` valide.",
  miniApp_missingDescriptionError:
    "La description de l'application manque dans le fichier `b_manifest`. Remplissez le champ `descriptions['en']` ou `description`.",
  miniApp_brokenAuthorError:
    "L'auteur de l'application n'est pas valide. Le champ `author` manque peut-être ou est mal écrit (il faut une adresse Base58).",
  miniApp_discrepancyIdError:
    "L'ID de l'application dans le manifeste n'est pas celui qui a été donné à l'installation.",
  miniApp_discrepancyDevelopError:
    "L'état de développement (`develop`) n'est pas le même dans le manifeste et dans l'application donnée.",
  miniApp_discrepancyAuthorError:
    "Vous ne pouvez pas ajouter cette application : l'auteur donné dans le manifeste n'est pas votre adresse. Ajoutez seulement des applications qui sont à vous.",
  miniApp_notFoundAppIdError: "Aucune application ne porte cet ID.",
  miniApp_conflictIdAlreadyExistsError:
    "Une application porte déjà cet ID. Vérifiez l'ID de la nouvelle application ou supprimez l'ancienne.",
  miniApp_permissionDeniedError: "L'utilisateur a refusé l'autorisation demandée par l'application.",
  miniApp_permissionMissingError: "Une des autorisations demandées par l'application manque dans le manifeste.",
  miniApp_permissionsEmptyError:
    "La liste des autorisations demandées est vide. L'application doit en demander au moins une.",
  miniApp_parametersMissingError: "Un ou plusieurs paramètres nécessaires à cette action manquent.",
  miniApp_locationNotAvailableError: "La position est introuvable. Vérifiez les autorisations ou l'état du GPS.",
  miniApp_messageEmptyError: "Le message d'alerte est vide. Donnez-lui un texte.",
  miniApp_versionError: "La version du manifeste n'est pas celle de l'application installée.",
  miniApp_userAuthorizedError: "L'utilisateur est déjà connecté. Il ne peut pas s'inscrire.",
  miniApp_imagesMax10Error: "Vous avez dépassé le nombre maximal d'images (10).",
  miniApp_brokenZAddressesError:
    "Les adresses z de l'utilisateur n'ont pas pu être lues. Les données manquent peut-être ou ne sont pas valides.",
  miniApp_mobileCameraNotSupportedError: "L'application ne peut pas utiliser l'appareil photo de ce téléphone.",
  miniApp_mobileCameraCancelError: "L'utilisateur a refusé l'accès à l'appareil photo ou l'ajout d'images.",
  miniApp_permissionNotExistInManifestError: "L'autorisation demandée manque dans le manifeste de l'application.",
  miniApp_permissionRequestError:
    "L'autorisation n'a pas pu être demandée à l'utilisateur. Vérifiez comment elle est écrite.",
  miniApp_errorCodeAppDataError: "Les données locales de l'application contiennent une erreur.",
  miniApp_missingApplicationError:
    "L'application n'est pas dans la liste des applications installées. Elle a peut-être été désinstallée, ou l'ID est incorrect.",
  miniApp_publishSuccessMessage: "L'application est publiée.",
  miniApp_publishErrorMessage: "L'application n'a pas été publiée, une erreur est survenue.",
  miniApp_publishOnlyTestNetworkMessage: "Pour le moment, vous pouvez publier seulement sur le réseau de test.",
  miniApp_localhostScopeWarningMessage:
    "Vous ne pouvez pas publier une application dont le domaine est local ('localhost'). Changez-le dans l'onglet de modification.",
  miniApp_createTitle: "Créer une mini-application",
  miniApp_tagsRequiredMessage: "Donnez des tags à l'application.",
  miniApp_scopeInvalidMessage:
    "Saisissez un domaine comme app.example.com : seulement des minuscules, des chiffres et des points, sans https:// ni www.",
  miniApp_idInvalidMessage:
    "Saisissez un ID comme app.example.com ou com.example.app : seulement des minuscules et au moins un point.",
  miniApp_extendedTags: "Nombre maximal de tags que vous pouvez ajouter : ",
  miniApp_devModeLabel: "Environnement de développement :",
  miniApp_documentationButtonLabel: "Documentation",
  miniApp_createButtonLabel: "Créer une application",
  miniApp_myAppsButtonLabel: "Mes applications",
  miniApp_appsButtonLabel: "Toutes les applications",
  miniApp_heroTitle: "Créez des applications que personne ne peut éteindre",
  miniApp_heroSubtitle:
    "Les mini-applications fonctionnent dans Corvella. La vôtre atteint tout le monde ici, sans passer par un magasin d'applications.",
  miniApp_heroCtaButton: "Créer ma première application",
  miniApp_featuresTitle: "Ce que vous obtenez",
  miniApp_featureDecentralizedTitle: "Pas de gardien",
  miniApp_featureDecentralizedDescription:
    "Votre application est inscrite sur la blockchain. Aucune entreprise ne peut la retirer.",
  miniApp_featureScalableTitle: "De la place pour grandir",
  miniApp_featureScalableDescription: "Votre application est un site à vous. Corvella amène le public.",
  miniApp_featureCryptoIntegrationTitle: "Paiements intégrés",
  miniApp_featureCryptoIntegrationDescription:
    "On vous paie en ZELT en deux gestes, et vous recevez l'argent aussitôt.",
  miniApp_featureApiAccessTitle: "L'interface de Corvella",
  miniApp_featureApiAccessDescription:
    "Demandez à Corvella des profils, des publications, des paiements et des signatures. Chacun décide de ce que votre application peut faire.",
  miniApp_createDescription: "Présentez votre application. Vous pourrez presque tout changer plus tard.",
  miniApp_instructionsTitle: "Comment mettre votre application en ligne",
  miniApp_instructionsIntro: "Votre application se trouve sur votre propre domaine, accessible en HTTPS.",
  miniApp_instructionsFilesNeeded: "Deux fichiers doivent se trouver à la racine de ce domaine :",
  miniApp_instructionsManifest: "`b_manifest.json`, qui décrit l'application",
  miniApp_instructionsIcon: "`b_icon.png`, son icône",
  miniApp_instructionsHeader: "Le serveur doit envoyer les deux avec l'en-tête `Access-Control-Allow-Origin: *`.",
  miniApp_instructionsManifestExample: "Voici un exemple de manifeste :",
  miniApp_instructionsDataMatch: "L'ID doit être le même qu'ici, et l'auteur doit être votre propre adresse.",
  miniApp_instructionsDevMode:
    "Tant que vous travaillez sur l'application, vous pouvez la charger depuis votre ordinateur.",
  miniApp_nameLabel: "Nom",
  miniApp_scopeLabel: "Domaine",
  miniApp_tScopeLabel: "Domaine de développement",
  miniApp_tagsLabel: "Tags",
  miniApp_idInstructions:
    "Un ID a la forme d'un nom de domaine, comme app.example.com ou com.example.app : seulement des minuscules et au moins un point.",
  miniApp_nameInstructions: "Ce que l'on verra dans la liste des applications.",
  miniApp_scopeDescription: "L'adresse de l'application en HTTPS, par exemple app.example.com.",
  miniApp_tScopeInstructions:
    "L'endroit où vous travaillez sur l'application, par exemple localhost:8080 ou test.example.com.",
  miniApp_tScopeInvalidMessage: "Écrivez seulement le domaine, par exemple localhost:8080 ou test.example.com.",
  miniApp_iconInstructions: "L'icône vient de votre domaine.",
  miniApp_iconLabelInstructions: "Une image PNG carrée, d'au moins 256 pixels de large.",
  miniApp_showManifestButton: "Afficher le manifeste",
  miniApp_tagsCountRequirement: "Ajoutez 2 tags qui décrivent votre application.",
  miniApp_tagsInstructions: "Les tags aident à trouver votre application.",
  miniApp_placeholderId: "Par exemple : app.example.com",
  miniApp_placeholderName: "Par exemple : Échecs",
  miniApp_placeholderScope: "Par exemple : app.example.com",
  miniApp_placeholderTScope: "Par exemple : localhost:8080",
  miniApp_infoSectionTitle: "L'application",
  miniApp_deploymentSectionTitle: "Où elle se trouve",
  miniApp_displaySectionTitle: "Son aspect dans la liste",
  miniApp_editAppTitle: "Modifier l'application",
  miniApp_editDescriptionIntro:
    "Le nom, la description et l'icône viennent du manifeste de votre domaine. C'est là qu'il faut les changer.",
  miniApp_editDescriptionAuthor: "L'auteur doit être votre propre adresse.",
  miniApp_editDescriptionScope: "Le domaine doit être celui où se trouve le manifeste.",
  miniApp_editDescriptionId: "L'ID ne peut pas être changé.",
  miniApp_editDescriptionOutro: "Quand le manifeste est prêt, enregistrez ici.",
  miniApp_tagsEditInstruction: "Vous pouvez changer les tags à tout moment.",
  miniApp_fieldsLockedInfo:
    "L'ID, le nom et le domaine de votre application ne peuvent plus être changés après sa création.",
});
