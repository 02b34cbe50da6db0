/** Topics and filters of the feed. */
export const texts = () => ({
  Categories: "Topics",
  addcategory: "Add a topic",
  categoryname: "Name",
  entercategoryname: "Enter the topic's name",
  categoryfilter: "Topics",
  emptycategoryname: "Please enter a name",
  doublename: "There is already a topic with this name",
  removecategory: "Delete category",
  removecategoryQestion: "Do you really want to remove this category?",
  filters: "Filters",
  clearfilters: "Clear filters",
  clearcategories: "Clear categories",
  cleartags: "Clear tags",
  fromsh: "from",
  period: "Period",
  periodday: "One day",
  period3day: "Three days",
  period7day: "One week",
  period31day: "One month",
  period182day: "Six months",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
