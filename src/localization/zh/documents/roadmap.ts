/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "2019 年 2 月", n: "第一个区块，第一篇帖子。", r: true },
    { d: "2019 年 3 月", n: "星级评分，以及随之增长的信誉。", r: true },
    { d: "2019 年 5 月", n: "评论，以及对评论的回复。", r: true },
    { d: "2019 年 7 月", n: `Windows、macOS 和 Linux 版 ${name}。`, r: true },
    { d: "2019 年 9 月", n: "界面不再只有一种语言。", r: true },
    { d: "2019 年 11 月", n: "账户之外的独立钱包，以及请求付款的链接。", r: true },
    { d: "2020 年 1 月", n: "区块浏览器：人人都能查看链上的内容。", r: true },
    { d: "2020 年 4 月", n: "带图片、标题和列表的长文章。", r: true },
    { d: "2020 年 7 月", n: `Android 版 ${name}。`, r: true },
    { d: "2020 年 9 月", n: "从设备到设备全程加密的私聊。", r: true },
    { d: "2020 年 12 月", n: "由许多人运行的服务器上的视频。", r: true },
    { d: "2021 年 2 月", n: "捐赠，以及更常显示的帖子。", r: true },
    { d: "2021 年 4 月", n: "陌生人之间可由第三方监督的付款。", r: false },
    { d: "2021 年 6 月", n: "直播。", r: true },
    { d: "2021 年 8 月", n: "在网络被屏蔽的地方经由 Tor 连接。", r: true },
    { d: "2021 年 10 月", n: "有自己规则的群组。", r: false },
    { d: "2021 年 12 月", n: "附近的人发布报价的市场。", r: false },
    { d: "2022 年", n: "能在手机上运行的节点。", r: false },
    { d: "2022 年", n: "对网络规则的投票。", r: false },
    { d: "2022 年", n: "每个账户都有其他网络也能识别的名字。", r: false },
  ],
});

export default roadmap;
