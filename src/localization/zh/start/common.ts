/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "关闭",
  daccept: "接受",
  dcancel: "取消",
  ucancel: "取消",
  okay: "好的",
  dyes: "是",
  dno: "否",
  yes: "是",
  no: "否",
  donotshowagain: "不再显示",
  clearField: "清除",
  save: "保存",
  delete: "删除",
  add: "添加",
  back: "返回",
  next: "下一步",
  more: "更多",
  copy: "复制",
  cancel: "取消",
  all: "全部",

  // Waiting
  loading: "加载中",
  idle: "请稍候",

  // Times
  timeAt: ({ day, time }) => `${day} ${time}`,
  labelled: ({ label, value }) => `${label}：${value}`,
});
