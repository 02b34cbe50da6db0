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
  cameraOpen: "Camera",
  cameraFiles: "Choose files",
  cameraTake: "Take a picture",
  cameraTurn: "Turn the camera around",
  cameraAgain: "Take another picture",
  cameraUse: "Use this picture",
  image: "Image",
  file: "File",
  e13121: "No pictures found",
  previousPicture: "Previous picture",
  nextPicture: "Next picture",
  ofPictures: (count: number) => `of ${count}`,
  pictureMissing: "This picture can't be loaded",

  // The field where people put pictures
  picturesDrop: "Drop pictures here or choose some",
  pictureDrop: "Drop a picture here or choose one",
  picturesAdd: "Add pictures",
  pictureReplace: "Choose another picture",
  pictureNumber: (place: number) => `Picture ${place}`,
  pictureRemove: (place: number) => `Remove picture ${place}`,
  pictureEdit: (place: number) => `Edit picture ${place}`,
  pictureAgain: (place: number) => `Upload picture ${place} again`,
  pictureProgress: (place: number) => `Upload of picture ${place}`,
  pictureUnreadable: (name: string) => `We can't read the picture ${name}`,
  picturesFailed: (count: number) =>
    count === 1 ? "One picture wasn't uploaded" : `${count} pictures weren't uploaded`,
  picturesUploaded: "All pictures are uploaded",

  // The editor, with the names of its filters
  pictureEditor: "Picture editor",
  pictureDone: "Done",
  pictureCrop: "Crop",
  pictureCropDone: "Crop to this",
  pictureCropBox: "The part that stays. Arrow keys move it, with Shift they change its size",
  pictureNotSaved: "We couldn't save your changes. Please try again",
  filter_normal: "Normal",
  filter_vintage: "Vintage",
  filter_oldBoot: "Old Boot",
  filter_clarity: "Clarity",
  filter_sunrise: "Sunrise",
  filter_crossProcess: "Cross Process",
  filter_orangePeel: "Orange Peel",
  filter_love: "Love",
  filter_jarques: "Jarques",
  filter_pinhole: "Pinhole",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
