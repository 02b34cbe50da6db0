/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "如何购买",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "加密货币交易所",
  howtobuy_c4: "使用 Visa/Mastercard 购买",
  howtobuy_c5: "用加密货币购买 ZELT",
  howtobuy_c6: `向 ${name} 上的其他用户购买 ZELT`,
  howtobuy_c7: "有些卖家接受银行卡，他们会在帖子中说明。",
  howtobuy_c8: "请选择信誉好的卖家。如果卖家不守信用，谁也无法帮您把钱追回来。",
  howtobuy_c9: "接着打开聊天，商量兑换条件",
  howtobuy_c10: "查找个人卖家",
  howtobuy_c11: "部分国家的银行卡可能无法使用。",
  howtobuy_c12: "",
  howtobuy_c13: "",
  howtobuy_c14: "",
  howtobuy_c15: "",
  howtobuy_c16: "",
  howtobuy_c17: "",
  howtobuy_c18: "",
  howtobuy_c19: "",
  howtobuy_c20: "",
});
