/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "how-it-works",
      name: `${name} 是怎样运作的`,
      group: [
        {
          id: "what-is",
          q: `${name} 是什么？`,
          a: markup`<p>一个不属于任何人的社交网络。您可以写帖子、文章和评论，分享图片和视频，并给别人写的内容打分。所有内容由许多国家的许多电脑保存，所以没有哪家公司能关掉它、卖掉它，或在一夜之间改变规则。</p>`,
        },
        {
          id: "how-it-words",
          q: "怎样开始？",
          a: markup`<p>阅读不需要账户。要写东西，请按“${e("signupmenu")}”：选一个名字，抄下十二个单词，再解一道小谜题。这是免费的。随后网络会送您一些币，用来发最初的帖子，通常几分钟内到账。没有人会问您的邮箱或电话号码。</p>`,
        },
        {
          id: "signback",
          q: "怎样重新登录？丢了单词怎么办？",
          a: markup`<p>用您的十二个单词或私钥。按“${e("signinmenu")}”，按顺序输入。它们既是用户名，也是密码。丢了单词就丢了账户：谁也无法再发给您，${name} 的开发者也不能。请把它们写在纸上，放在家里。</p>`,
        },
        {
          id: "behind-scenes",
          q: "发布帖子时会发生什么？谁能看到？",
          a: markup`<p>您的设备用您的密钥给帖子签名，然后发到网络。几秒钟内别人就能看到，没有账户也行，所以请把每篇帖子都当作公开的。大约一分钟后它被写进下一个区块，从此每个节点都有一份。如果连接中断，帖子会在设备上等待，然后自动发出。私聊是加密的。</p>`,
        },
        {
          id: "blocks",
          q: "什么是区块？",
          a: markup`<p>好比一本许多人都在抄写的书里的一页。大约每分钟，网络把刚刚写下、打分和支付的一切填进新的一页。书页从不撕掉。所以没有人能偷偷改动您的话，您自己也无法彻底收回。</p>`,
        },
      ],
    },
    {
      id: "zeltcoin",
      name: "Zeltcoin (ZELT)",
      group: [
        {
          id: "app-store",
          q: "币在这里有什么用？",
          a: markup`<p>您写的每样东西都需要极少量的币，这样机器就无法淹没网络。您还可以用它感谢作者、订阅某人，或让一篇帖子更常显示。日常写作，开始时得到的币就够了。</p>`,
        },
        {
          id: "zeltcoinstock",
          q: "新币由谁产生，值多少钱？",
          a: markup`<p>由网络自己产生，发给维持它运行的节点。谁也不能超出规则多造；数字可以在<a href="/blockexplorer/">区块浏览器</a>里查看。价格由买卖双方决定，每天都在变，也可能跌到零。</p>`,
        },
      ],
    },
    {
      id: "buy-zelt",
      name: "如何购买 ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "在哪里可以买到 ZELT？",
          a: markup`<p>可以用钱向 ${name} 上的其他用户购买，也可以在钱包里用其他加密货币购买：在那里按“${e("buy")}”。</p>`,
        },
        {
          id: "buy-zelt23",
          q: "怎样找到卖家？",
          a: markup`<p>看看市场上的报价，以及是谁写的。选择信誉好、在这里有一段时间的人。</p>`,
        },
        {
          id: "buy-zelt3",
          q: "先谈什么？",
          a: markup`<p>价格、付款方式，以及谁先付。在聊天中联系卖家，并把谈好的内容留在那里。</p>`,
        },
        {
          id: "buy-zelt4",
          q: "卖家需要我提供什么？",
          a: markup`<p>只需要您的地址。它在钱包的“${e("wrecieve")}”里。绝不要把您的十二个单词告诉任何人：它们能打开您的账户。</p>`,
        },
        {
          id: "buy-zelt5",
          q: "币什么时候到账？",
          a: markup`<p>通常在卖家发送后几分钟内到账。钱包会自动显示。</p>`,
        },
        {
          id: "buy-zelt6",
          q: "如果出了问题怎么办？",
          a: markup`<p>付出的款项谁也无法追回，${name} 也不能。所以请先买一小笔，到账后再多买。</p>`,
        },
      ],
    },
    {
      id: "earncorvellaen",
      name: "如何运行节点并赚取 ZELT",
      group: [
        {
          id: "earncorvella1en",
          q: "什么是节点？",
          a: markup`<p>一个保存网络副本并把它传给别人的程序。运行的人越多，就越难让任何人噤声。节点有时会生成下一个区块，网络为此付给它新币。</p>`,
        },
        {
          id: "earncorvella2en",
          q: "1. 看看您的电脑",
          a: markup`<p>它要日夜开着，连接稳定，有 5 GB 空闲内存，SSD 上至少有 50 GB 空闲空间。Windows 或 Linux 都可以。不需要很快。</p>`,
        },
        {
          id: "earncorvella3en",
          q: "2. 下载节点",
          a: markup`<p>节点包含在 ${name} 的电脑应用里。请只从我们的<a href="about?id=about-easynode">节点页面</a>下载。其他来源的程序可能偷走您放进去的币。</p>`,
        },
        {
          id: "earncorvella4en",
          q: "3. 安装并启动",
          a: markup`<p>打开下载的文件，按步骤操作。然后在应用里登录，打开您自己的页面，选择“${e("easyNode_e10000")}”，再按“${e("easyNode_e10001")}”。</p>`,
        },
        {
          id: "earncorvella5en",
          q: "4. 等它赶上进度",
          a: markup`<p>节点会先加载这里写过的全部内容，需要几小时到几天，它会显示进度。中途可以关闭，下次从停下的地方继续。</p>`,
        },
        {
          id: "earncorvella6en",
          q: "5. 认识它的钱包",
          a: markup`<p>节点有自己的钱包，就在同一页上。您的十二个单词打不开它：它的密钥在这台电脑的一个文件里。丢了这个文件，里面的币也就丢了。</p>`,
        },
        {
          id: "earncorvella7en",
          q: "6. 保留一份钱包副本",
          a: markup`<p>按“${e("easyNode_e10029")}”，把保存的文件放到另一台设备上，比如抽屉里的 U 盘。这样硬盘坏了也不会有损失。不要把文件给任何人：谁有它，谁就能拿走里面的币。</p>`,
        },
        {
          id: "earncorvella8en",
          q: "7. 为它建一个地址",
          a: markup`<p>在节点的钱包里按“${e("easyNode_e10027")}”，会显示一个新地址，请复制。</p>`,
        },
        {
          id: "earncorvella9en",
          q: "8. 放入币",
          a: markup`<p>在 ${name} 打开您的钱包，按“${e("wsend")}”，粘贴节点的地址。先发一小笔，到账后再发其余的。付款无法追回。</p>`,
        },
        {
          id: "earncorvella10en",
          q: "9. 等它们生效",
          a: markup`<p>币要在节点里放一段时间才能参与。开始参与后，“${e("easyNode_e10023")}”旁边会显示“${e("easyNode_e10031")}”。请让电脑一直开着，应用也不要关。</p>`,
        },
        {
          id: "earncorvella11en",
          q: "我能赚多少？",
          a: markup`<p>谁也不能保证数额。哪个节点生成下一个区块由抽签决定：您的节点里币越多，机会越大。<a href="about?id=about-easynode">节点页面</a>上的计算器可以给您一个大概。</p>`,
        },
        {
          id: "earncorvella12en",
          q: "怎样取回我的币？",
          a: markup`<p>它们始终是您的。在节点的钱包里按“${e("easyNode_e10028")}”，粘贴您自己的地址。地址在这里的钱包“${e("wrecieve")}”里。</p>`,
        },
      ],
    },
    {
      id: "video",
      name: "视频",
      group: [
        {
          id: "savevideo",
          q: "可以把视频留着以后看吗？",
          a: markup`<p>可以。打开帖子的菜单，选择“${e("savePost")}”。在电脑和 Android 应用里，视频会一起保存，没有连接也能播放。保存的内容在“${e("saved")}”里。</p>`,
        },
        {
          id: "permissions",
          q: "为什么我还不能上传视频？",
          a: markup`<p>视频占用很多空间，所以服务器先需要一点信任：账户里至少有 5 ZELT，或信誉达到 100。在此之前，您可以用链接分享其他网站的视频。</p>`,
        },
        {
          id: "stats",
          q: "有多少人看过我的视频？",
          a: markup`<p>打开您自己的页面，选择“${e("videoCabinet")}”。每个视频旁都有观看次数、评分和评论。</p>`,
        },
        {
          id: "technology",
          q: "视频存放在哪里？",
          a: markup`<p>在不同的人为网络运行的视频服务器上；区块链里只有链接。您观看时，您的设备可能把影片的一部分传给同时在看的人。可以在设置里关闭：“${e("videop2psettings")}”。</p>`,
        },
        {
          id: "taking time",
          q: "为什么我的视频要等很久才能播放？",
          a: markup`<p>上传之后，服务器会制作多种大小的版本，让连接较差的手机也能播放。长片需要一小时或更久。您可以先写帖子：视频一准备好，帖子就会出现。</p>`,
        },
      ],
    },
    {
      id: "Uploading",
      name: "如何上传视频",
      group: [
        {
          id: "Uploading1",
          q: "可以上传什么？",
          a: markup`<p>不超过 4 GB 的视频和音频文件，几乎所有格式都可以：mp4、mov、mkv、avi 等。必须是您有权发布的内容。</p>`,
        },
        {
          id: "Uploading2",
          q: "1. 开始写帖子",
          a: markup`<p>点击首页顶部的“${e("whatsnew")}”。</p>`,
        },
        {
          id: "Uploading3",
          q: "2. 添加视频",
          a: markup`<p>在输入框下方按“${e("peertubeAddVideo")}”，再按“${e("selectVideoFile")}”。</p>`,
        },
        {
          id: "Uploading4",
          q: "3. 等它传完",
          a: markup`<p>您能看到进度。可以把窗口缩小，继续写。连接中断后，上传会自动继续；如果关掉了页面，请再选一次同一个文件。</p>`,
        },
        {
          id: "Uploading5",
          q: "4. 说说内容",
          a: markup`<p>给视频取个标题，写几句话，再加上标签，方便别人找到。</p>`,
        },
        {
          id: "Uploading6",
          q: "5. 选择封面",
          a: markup`<p>人们在播放前看到的就是它。服务器会从影片中推荐一张；用“${e("art_changecover")}”可以换一张。</p>`,
        },
        {
          id: "Uploading7",
          q: "6. 发布",
          a: markup`<p>按“${e("spost")}”。帖子是公开的，并会留在区块链里，所以发布前请再看一遍。三周内没有发布的视频会从服务器删除。</p>`,
        },
      ],
    },
    {
      id: "Myvideos",
      name: "您的视频都在一处",
      group: [
        {
          id: "Myvideos1",
          q: "我的视频都在哪里？",
          a: markup`<p>打开您自己的页面，选择“${e("videoCabinet")}”。已发布的和还在等待发布的都在那里。</p>`,
        },
        {
          id: "Myvideos2",
          q: "怎样在许多视频中找到一个？",
          a: markup`<p>在搜索框里输入名称中的一个词，或改变列表的排序：按日期、评分或评论数。</p>`,
        },
        {
          id: "Myvideos3",
          q: "怎样发布以前上传的视频？",
          a: markup`<p>在“${e("unPostedVideos")}”里找到它，按“${e("attachVideoLenta")}”。帖子会带着视频打开。</p>`,
        },
        {
          id: "Myvideos4",
          q: "可以换封面吗？",
          a: markup`<p>可以，在视频的菜单里选择“${e("editWallpaper")}”。帖子里也会显示新封面。</p>`,
        },
        {
          id: "Myvideos5",
          q: "可以改名称或说明吗？",
          a: markup`<p>可以。发布前，在视频的菜单里选择“${e("editVideoDescription")}”；发布后，在它的帖子的菜单里修改。</p>`,
        },
        {
          id: "Myvideos6",
          q: "怎样删除视频？",
          a: markup`<p>在它的菜单里选择“${e("removeVideo")}”。影片会从服务器消失，无法恢复。显示过它的帖子还在，只是没有影片，除非您把帖子也删除。</p>`,
        },
      ],
    },
    {
      id: "roadmap",
      name,
      group: [
        {
          id: "walletaddresses",
          q: "我的地址和钱包地址有什么区别？",
          a: markup`<p>您的地址属于账户：谁都能看到它收到和发出什么。钱包里的地址与您的资料没有关联。同样的十二个单词能打开两者。</p>`,
        },
        {
          id: "linktoprofile",
          q: "怎样邀请别人？",
          a: markup`<p>打开您的页面，选择“${e("shareAuthor")}”，把链接发出去。通过链接加入的人会立即关注您。</p>`,
        },
        {
          id: "starsystem",
          q: "星星是什么意思？",
          a: markup`<p>三到五颗星表示您有多喜欢一篇帖子，并提高作者的信誉。一颗和两颗星只用于这里禁止的内容，例如暴力、垃圾信息或盗用的作品。如果只是不喜欢，往下看就好。打出的分不能更改或收回。</p>`,
        },
        {
          id: "updateprofiletime",
          q: "多久可以改一次资料？",
          a: markup`<p>每小时一次。改动进入下一个区块后所有人都能看到，通常一两分钟。</p>`,
        },
        {
          id: "mobileapp",
          q: "有手机应用吗？",
          a: markup`<p>Android 应用在<a href="about?id=about-download">下载页面</a>。在 iPhone 上，请用浏览器打开本网站，并<a href="corvella_iphone">添加到主屏幕</a>。</p>`,
        },
        {
          id: "postinglimit",
          q: "一天可以写多少？",
          a: markup`<p>取决于您的信誉，并随之增长。今天还剩多少，写在您自己页面的“${e("limits")}”里。这些限制防止机器淹没网络，一天之内会重新补满。</p>`,
        },
        {
          id: "reputation",
          q: "什么是信誉？",
          a: markup`<p>一个数字，表示别人怎样评价您写的内容。好评让它上升，差评让它下降。信誉越高，一天能做的越多，还可以上传视频。</p>`,
        },
        {
          id: "deletepostoruser",
          q: "可以收回帖子或删除账户吗？",
          a: markup`<p>在帖子的菜单里可以修改和删除。它会从 ${name} 消失，但区块链里可能永远留有副本。账户在设置里删除，同样无法恢复。不要写以后需要收回的东西。</p>`,
        },
        {
          id: "usersearch",
          q: "怎样找人？",
          a: markup`<p>在顶部的搜索框里输入名字。它也能找到帖子和标签。</p>`,
        },
        {
          id: "follow",
          q: "怎样关注别人？",
          a: markup`<p>打开对方的页面，按“${e("follow")}”。之后他们的帖子会出现在“${e("e13137")}”里。谁都能看到您关注了谁。</p>`,
        },
        {
          id: "otherbrowsers",
          q: `${name} 支持哪些浏览器？`,
          a: markup`<p>所有较新的浏览器：Chrome、Edge、Firefox、Safari 以及同类。如果显示不正常，请先更新浏览器。</p>`,
        },
        {
          id: "replypost",
          q: "怎样回复帖子？",
          a: markup`<p>在下面写评论。要回复某条评论，请按它下面的“${e("reply")}”。您也可以加上几句话转发帖子。</p>`,
        },
        {
          id: "addtags",
          q: "标签有什么用？",
          a: markup`<p>人们通过标签找到您的帖子。在词前写上 #，或在帖子下面选一个。两三个合适的标签胜过十个不合适的。</p>`,
        },
        {
          id: "usepublicaddress",
          q: "别人能用我的地址登录吗？",
          a: markup`<p>不能。地址就像门牌号：想给您发币的人都可以知道。只有十二个单词或私钥能开门。${name} 的任何人都不会向您索要它们。</p>`,
        },
        {
          id: "desktopmac",
          q: "有电脑应用吗？",
          a: markup`<p>有，Windows、macOS 和 Linux 版都在<a href="about?id=about-download">下载页面</a>。在本网站被屏蔽的地方它也能用，还能把视频留着以后看。</p>`,
        },
        {
          id: "dark-mode",
          q: "有深色主题吗？",
          a: markup`<p>有。打开设置，在“${e("settingsTheme")}”里选择“${e("e13267")}”。</p>`,
        },
        {
          id: "banning",
          q: "我的账户会被关闭吗？",
          a: markup`<p>没有哪家公司能做到。但这里的人一起决定不想看到什么：由他们组成的陪审团可以隐藏违规内容，信誉降到 -12 的账户不能再写。每个人也可以为自己屏蔽您。您仍然可以阅读，您的币也仍然是您的。</p>`,
        },
        {
          id: "Apple App",
          q: "为什么苹果商店里没有应用？",
          a: markup`<p>商店随时可以下架应用。所以在 iPhone 上，${name} 在浏览器里运行：<a href="corvella_iphone">把它添加到主屏幕</a>，打开方式就和其他应用一样。</p>`,
        },
        {
          id: "Missing ZELKT",
          q: "我的币在哪里？",
          a: markup`<p>先看看是否登录了正确的账户：每个账户都有自己的钱包。刚发出的币需要几分钟。正在质押或等待区块的币稍后才计入。钱包里有每笔付款的日期和状态；<a href="/blockexplorer/">区块浏览器</a>对所有人显示同样的内容。</p>`,
        },
      ],
    },
  ],
});

export default questions;
