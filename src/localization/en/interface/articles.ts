/** The article editor and its drafts. */
export const texts = () => ({
  editarticledraft: "Edit article Draft",
  deletearticledraft: "Delete article Draft",
  previewarticledraft: "View article Draft",
  deletedraftquestion: "Are you sure you want to delete the draft article? Recovery is impossible",
  publishquestion: "Are you sure you want to publish this article?",
  art_validatetags: "Please add tags to your long read",
  art_validatecover: "Please add a cover to your long read",
  art_validatecaption: "Please add a caption to your long read",
  art_validatecontent: "Please add some content to your long read",
  art_nothingchange: "No changes",
  articlePartUnknown: "A part of this article can't be shown here",
  art_newarticle: "New long read",
  art_myarticles: "My Longreads",
  art_changecover: "Upload Cover",
  art_removecover: "Remove Cover",
  art_publish: "Publish",
  art_editing: "Editing",
  art_draftsaved: "Draft saved",
  art_gotolastdraft: "go to last draft",
  art_categoriestags: "Categories and tags",
  art_preview: "Preview",
  art_caption: "Caption",
  art_placeholder: "Let's write an awesome story!",
  art_newarticlecreation: "Create a new Longread",
  art_editingsh: "Editing a published Longread",
  art_saveedited: "Save",
  art_wordscount: "Number of words",
  art_volumepercent: "Article size limit",
  articleGivenBack: "The network refused your article. You find it again among your drafts",
  art_goback: "Come back",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
