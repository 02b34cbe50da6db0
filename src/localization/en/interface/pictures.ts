/** Choosing, taking and uploading pictures. */
export const texts = () => ({
  saveimage: "Save image",
  e13177: "Upload a photo",
  photohassizegreater: (megabytes: number) =>
    `Your photo is larger than ${megabytes}MB. Please upload a photo under ${megabytes}MB in size.`,
  invalidformat: "Invalid picture format. Only png and jpeg are allowed",
  imagegallery: "Image gallery",
  useselected: "Use selected",
  addAccessToLibrary: "Grant access to the gallery",
  cameranotavailable: "Camera not available",
  photolibrarylimited: "You have granted limited access to your photos.",
  photolibrarymanage: "Select more photos",
  photolibrarylimitedempty: "You have not selected any photos yet",
  photolibraryempty: "There are no photos in your gallery",
  image: "Image",
  file: "File",
  e13121: "No pictures found",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
