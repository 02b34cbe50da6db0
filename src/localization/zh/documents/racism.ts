/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const racism: LongText<Documents["racism"]> = ({ name }, e) => ({
  title: "这里容得下仇恨吗？",
  text: markup`
  <p>
    不。在 ${name} 上，您可以说出自己的想法，即使别人不爱听。但因为出身、信仰或所爱的人而威胁他人，或煽动针对他们的暴力，并不是观点。
  </p>
  <h2>您可以做什么</h2>
  <ul>
    <li>举报：打开帖子的菜单，选择“${e("reportpost")}”。${name} 的开发者会查看它。</li>
    <li>屏蔽写这些内容的人。您不会再看到他们，他们也不能评论您的帖子。</li>
    <li>不要在愤怒中回复。这类帖子就是为了引人注意而写的。</li>
  </ul>
  <h2>之后会怎样</h2>
  <p>
    版主可以把举报交给陪审团。如果陪审团同意，帖子就不再显示。被陪审团封禁，或信誉降到 -12 的账户，不能再写。
  </p>
  <h2>谁也做不到的事</h2>
  <p>
    没有人能从网络的每一份副本中删除帖子。这里隐藏的内容，也许在别处还能找到。如果有人威胁您，请保留截图并报警。
  </p>
`,
});

export default racism;
