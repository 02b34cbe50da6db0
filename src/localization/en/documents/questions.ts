/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";
import type { QuestionGroup } from "../../questions";

declare module "../../documents" {
  interface Documents {
    readonly questions: { readonly groups: readonly QuestionGroup[] };
  }
}

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "how-it-works",
      name: `How ${name} works`,
      group: [
        {
          id: "what-is",
          q: `What is ${name}?`,
          a: markup`<p>A social network that belongs to nobody. You write posts, articles and comments, share pictures and videos, and rate what others write. All of it is kept by many computers in many countries, so no company can switch it off, sell it or change its rules overnight.</p>`,
        },
        {
          id: "how-it-words",
          q: "How do I begin?",
          a: markup`<p>You can read without an account. To write, press “${e("signupmenu")}”: choose a name, write down twelve words and solve a small puzzle. It costs nothing. The network then gives you a few coins for your first posts, usually within minutes. Nobody asks for your email address or phone number.</p>`,
        },
        {
          id: "signback",
          q: "How do I sign in again? And if I lose my words?",
          a: markup`<p>With your twelve words, or with your private key. Press “${e("signinmenu")}” and type them in their order. They are your name and your password in one. If you lose them, the account is lost: nobody can send them to you again, not even the makers of ${name}. So write them on paper and keep it at home.</p>`,
        },
        {
          id: "behind-scenes",
          q: "What happens when I press “Post”, and who sees it?",
          a: markup`<p>Your device signs the post with your key and sends it to the network. Within seconds others can read it, also without an account, so treat every post as public. About a minute later it is written into the next block, and from then on every node has a copy. If your connection breaks, the post waits on your device and goes out by itself. Private chats are encrypted.</p>`,
        },
        {
          id: "blocks",
          q: "What is a block?",
          a: markup`<p>A page in a book that many people copy. About once a minute the network fills a new page with everything that has just been written, rated and paid. Pages are never torn out. That is why nobody can change your words behind your back, and why you can’t take them back for good either.</p>`,
        },
      ],
    },
    {
      id: "zeltcoin",
      name: "Zeltcoin (ZELT)",
      group: [
        {
          id: "app-store",
          q: "What are coins good for here?",
          a: markup`<p>Everything that you write needs a tiny amount of them, which keeps machines from flooding the network. You can also thank authors with them, subscribe to somebody, or have a post shown more often. For everyday writing the coins that you get at the start are enough.</p>`,
        },
        {
          id: "zeltcoinstock",
          q: "Who makes new coins, and what are they worth?",
          a: markup`<p>The network itself. It gives new coins to the nodes that keep it running. Nobody can print more than its rules allow; you can look at the figures in the <a href="/blockexplorer/">block explorer</a>. Their price is made by buyers and sellers. It changes every day and may fall to nothing.</p>`,
        },
      ],
    },
    {
      id: "buy-zelt",
      name: "How to buy ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Where can I buy ZELT?",
          a: markup`<p>From other people on ${name}, who take money for it, or in your wallet with another cryptocurrency: press “${e("buy")}” there.</p>`,
        },
        {
          id: "buy-zelt23",
          q: "How do I find a seller?",
          a: markup`<p>Look at the offers in the market, and at who has written them. Choose somebody with a good reputation who has been here for a while.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "What do we talk about first?",
          a: markup`<p>The price, how you pay, and who goes first. Write to the seller in the chat, and keep what you have agreed on there.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "What does the seller need from me?",
          a: markup`<p>Only your address. You find it in your wallet under “${e("wrecieve")}”. Never give anybody your twelve words: they open your account.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "When do the coins arrive?",
          a: markup`<p>Usually within a few minutes after the seller has sent them. Your wallet shows them by itself.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "What if something goes wrong?",
          a: markup`<p>Nobody can bring a payment back, not even ${name}. So begin with a small amount, and buy more when it has arrived.</p>`,
        },
      ],
    },
    {
      id: "earncorvellaen",
      name: "How to run a node and earn ZELT",
      group: [
        {
          id: "earncorvella1en",
          q: "What is a node?",
          a: markup`<p>A program that keeps a copy of the network and passes it on. The more people run one, the harder it is to silence anybody. Now and then a node makes the next block, and the network pays it for that with new coins.</p>`,
        },
        {
          id: "earncorvella2en",
          q: "1. Look at your computer",
          a: markup`<p>It has to stay on day and night, with a steady connection, 5 GB of free memory and at least 50 GB of free space on an SSD. It runs Windows or Linux. It needn’t be fast.</p>`,
        },
        {
          id: "earncorvella3en",
          q: "2. Download the node",
          a: markup`<p>It comes with the ${name} application for computers. Take that from our <a href="about?id=about-easynode">page for nodes</a> and from nowhere else. Programs from other places can steal the coins that you put into them.</p>`,
        },
        {
          id: "earncorvella4en",
          q: "3. Install and start it",
          a: markup`<p>Open the file that you have downloaded and follow its steps. Then sign in to the application, open your own pages there, choose “${e("easyNode_e10000")}” and press “${e("easyNode_e10001")}”.</p>`,
        },
        {
          id: "earncorvella5en",
          q: "4. Let it catch up",
          a: markup`<p>The node first loads everything that was ever written here. That takes from some hours to a few days. It shows how far it is; you can close it meanwhile, and it goes on where it stopped.</p>`,
        },
        {
          id: "earncorvella6en",
          q: "5. Get to know its wallet",
          a: markup`<p>The node has a wallet of its own, on the same page. Your twelve words don’t open it: its keys are in a file on this computer. Whoever loses that loses the coins in there.</p>`,
        },
        {
          id: "earncorvella7en",
          q: "6. Keep a copy of the wallet",
          a: markup`<p>Press “${e("easyNode_e10029")}” and put the saved file on another device, such as a USB stick in a drawer. A broken disk then costs you nothing. Give the file to nobody: whoever has it can take the coins.</p>`,
        },
        {
          id: "earncorvella8en",
          q: "7. Make an address for it",
          a: markup`<p>In the node’s wallet, press “${e("easyNode_e10027")}”. It shows you a new address; copy it.</p>`,
        },
        {
          id: "earncorvella9en",
          q: "8. Put coins into it",
          a: markup`<p>Here on ${name}, open your wallet, press “${e("wsend")}” and paste the node’s address. Send a small amount first, and the rest when it has arrived. Payments can’t be called back.</p>`,
        },
        {
          id: "earncorvella10en",
          q: "9. Wait until they count",
          a: markup`<p>Coins have to rest in the node for a while before they take part. When they do, “${e("easyNode_e10031")}” appears beside “${e("easyNode_e10023")}”. Leave the computer on and the application open.</p>`,
        },
        {
          id: "earncorvella11en",
          q: "How much will I earn?",
          a: markup`<p>Nobody can promise a sum. Which node makes the next block is decided by lot: the more coins yours holds, the better its chance. The calculator on the <a href="about?id=about-easynode">page for nodes</a> gives you an idea.</p>`,
        },
        {
          id: "earncorvella12en",
          q: "How do I get my coins back?",
          a: markup`<p>They stay yours all the time. In the node’s wallet, press “${e("easyNode_e10028")}” and paste your own address. You find it in your wallet here under “${e("wrecieve")}”.</p>`,
        },
      ],
    },
    {
      id: "video",
      name: "Videos",
      group: [
        {
          id: "savevideo",
          q: "Can I keep a video for later?",
          a: markup`<p>Yes. Open the post’s menu and choose “${e("savePost")}”. In the applications for computers and Android the video comes along and plays without a connection. You find what you have saved under “${e("saved")}”.</p>`,
        },
        {
          id: "permissions",
          q: "Why can’t I upload videos yet?",
          a: markup`<p>Videos need much room, so the servers ask for a little trust first: at least 5 ZELT in your account, or a reputation of 100. Until then you can share videos from other sites by their link.</p>`,
        },
        {
          id: "stats",
          q: "How many people have watched my video?",
          a: markup`<p>Open your own pages and choose “${e("videoCabinet")}”. Each video there shows its views, ratings and comments.</p>`,
        },
        {
          id: "technology",
          q: "Where are videos stored?",
          a: markup`<p>On video servers that different people run for the network; only the link to your video is written into the blockchain. While you watch, your device may pass parts of the film on to others who watch it, too. You can switch that off in the settings: “${e("videop2psettings")}”.</p>`,
        },
        {
          id: "taking time",
          q: "Why does it take so long until my video plays?",
          a: markup`<p>After the upload the server makes copies in several sizes, so that the film also plays on a phone with a weak connection. For a long film that takes an hour or more. You can write your post meanwhile: it appears as soon as the video is ready.</p>`,
        },
      ],
    },
    {
      id: "Uploading",
      name: "How to upload a video",
      group: [
        {
          id: "Uploading1",
          q: "What can I upload?",
          a: markup`<p>Video and audio files of up to 4 GB. Nearly all kinds of files will do: mp4, mov, mkv, avi and more. It has to be yours to publish.</p>`,
        },
        {
          id: "Uploading2",
          q: "1. Begin a post",
          a: markup`<p>Click into the field “${e("whatsnew")}” at the top of the home page.</p>`,
        },
        {
          id: "Uploading3",
          q: "2. Add the video",
          a: markup`<p>Press “${e("peertubeAddVideo")}” below the field, then “${e("selectVideoFile")}”.</p>`,
        },
        {
          id: "Uploading4",
          q: "3. Let it travel",
          a: markup`<p>You see how far it is. You can make the window small and go on writing. If the connection breaks, the upload goes on by itself; after closing the page, choose the same file again.</p>`,
        },
        {
          id: "Uploading5",
          q: "4. Say what it is about",
          a: markup`<p>Give the video a title, write a few words, and add tags so that people find it.</p>`,
        },
        {
          id: "Uploading6",
          q: "5. Choose a picture",
          a: markup`<p>People see it before they press play. The server proposes one from the film; “${e("art_changecover")}” takes another.</p>`,
        },
        {
          id: "Uploading7",
          q: "6. Post it",
          a: markup`<p>Press “${e("spost")}”. Posts are public and stay in the blockchain, so look once more before you do. A video that isn’t posted within three weeks is deleted from the server.</p>`,
        },
      ],
    },
    {
      id: "Myvideos",
      name: "Your videos in one place",
      group: [
        {
          id: "Myvideos1",
          q: "Where are all my videos?",
          a: markup`<p>Open your own pages and choose “${e("videoCabinet")}”. There you find what you have posted, and what still waits for its post.</p>`,
        },
        {
          id: "Myvideos2",
          q: "How do I find one of many?",
          a: markup`<p>Type a word of its name into the search field, or put the list in another order: by date, rating or number of comments.</p>`,
        },
        {
          id: "Myvideos3",
          q: "How do I post a video that I have uploaded before?",
          a: markup`<p>Find it under “${e("unPostedVideos")}” and press “${e("attachVideoLenta")}”. The post opens with the video in it.</p>`,
        },
        {
          id: "Myvideos4",
          q: "Can I change its picture?",
          a: markup`<p>Yes, with “${e("editWallpaper")}” in the video’s menu. Posts show the new picture, too.</p>`,
        },
        {
          id: "Myvideos5",
          q: "Can I change its name or its description?",
          a: markup`<p>Yes. Until you post it, with “${e("editVideoDescription")}” in the video’s menu; after that, in the menu of its post.</p>`,
        },
        {
          id: "Myvideos6",
          q: "How do I delete a video?",
          a: markup`<p>With “${e("removeVideo")}” in its menu. The film is then gone from the server and can’t be brought back. A post that showed it stays, without the film, until you delete that as well.</p>`,
        },
      ],
    },
    {
      id: "roadmap",
      name,
      group: [
        {
          id: "walletaddresses",
          q: "What is the difference between my address and my wallet addresses?",
          a: markup`<p>Your address belongs to your account: everybody can see what it gets and sends. Addresses of your wallet aren’t linked to your profile. The same twelve words open both.</p>`,
        },
        {
          id: "linktoprofile",
          q: "How do I invite somebody?",
          a: markup`<p>Open your page, choose “${e("shareAuthor")}” and send the link. Whoever joins through it follows you at once.</p>`,
        },
        {
          id: "starsystem",
          q: "What do the stars mean?",
          a: markup`<p>Three to five stars say how much you like a post, and lift its author’s reputation. One and two stars are only for what is forbidden here, such as violence, spam or stolen work. If you simply don’t like a post, scroll on. A rating can’t be changed or taken back.</p>`,
        },
        {
          id: "updateprofiletime",
          q: "How often can I change my profile?",
          a: markup`<p>Once an hour. The change is there for everybody when the next block has it, usually after a minute or two.</p>`,
        },
        {
          id: "mobileapp",
          q: "Is there an app for my phone?",
          a: markup`<p>For Android there is one on the <a href="about?id=about-download">download page</a>. On an iPhone, open this site in the browser and <a href="corvella_iphone">add it to your home screen</a>.</p>`,
        },
        {
          id: "postinglimit",
          q: "How much can I write in a day?",
          a: markup`<p>That depends on your reputation and grows with it. You find what is left today in your own pages under “${e("limits")}”. The limits keep machines from flooding the network, and fill up again within a day.</p>`,
        },
        {
          id: "reputation",
          q: "What is reputation?",
          a: markup`<p>A number that shows how others rate what you write. Good ratings raise it, bad ones lower it. With a higher one you can do more in a day, and upload videos.</p>`,
        },
        {
          id: "deletepostoruser",
          q: "Can I take a post back, or remove my account?",
          a: markup`<p>You can change and delete a post with its menu. It then disappears from ${name}, but copies may remain in the blockchain for good. The account is removed in the settings. That can’t be undone either. Write nothing that has to be taken back.</p>`,
        },
        {
          id: "usersearch",
          q: "How do I find people?",
          a: markup`<p>Type their name into the search field at the top. It also finds posts and tags.</p>`,
        },
        {
          id: "follow",
          q: "How do I follow somebody?",
          a: markup`<p>Open their page and press “${e("follow")}”. Their posts then appear under “${e("e13137")}”. Everybody can see whom you follow.</p>`,
        },
        {
          id: "otherbrowsers",
          q: `Which browsers does ${name} work in?`,
          a: markup`<p>In every current one: Chrome, Edge, Firefox, Safari and their relatives. If something looks wrong, update the browser first.</p>`,
        },
        {
          id: "replypost",
          q: "How do I reply to a post?",
          a: markup`<p>Write a comment below it. To answer a comment, press “${e("reply")}” under that one. You can also repost it with a few words of your own.</p>`,
        },
        {
          id: "addtags",
          q: "What are tags good for?",
          a: markup`<p>People find your post by them. Write a word with # in front of it or pick one below the post. Two or three that fit are worth more than ten that don’t.</p>`,
        },
        {
          id: "usepublicaddress",
          q: "Can somebody sign in with my address?",
          a: markup`<p>No. Your address is like the number of your house: you can give it to anybody who wants to send you coins. Only the twelve words or the private key open the door. Nobody from ${name} will ever ask you for them.</p>`,
        },
        {
          id: "desktopmac",
          q: "Is there an application for my computer?",
          a: markup`<p>Yes, for Windows, macOS and Linux, on the <a href="about?id=about-download">download page</a>. It also works where this site is blocked, and keeps videos for later.</p>`,
        },
        {
          id: "dark-mode",
          q: "Is there a dark theme?",
          a: markup`<p>Yes. Open the settings and choose “${e("e13267")}” under “${e("settingsTheme")}”.</p>`,
        },
        {
          id: "banning",
          q: "Can my account be closed?",
          a: markup`<p>No company can do that. But people here decide together what they don’t want: a jury of them can hide what breaks the rules, and an account whose reputation falls to -12 can’t write any more. Anybody can also block you for themselves. You can still read, and your coins stay yours.</p>`,
        },
        {
          id: "Apple App",
          q: "Why is there no app in Apple’s store?",
          a: markup`<p>A store can remove an app at any time. So on an iPhone ${name} lives in the browser: <a href="corvella_iphone">add it to your home screen</a>, and it opens like any other app.</p>`,
        },
        {
          id: "Missing ZELKT",
          q: "Where are my coins?",
          a: markup`<p>Look first whether you are signed in to the right account: each has a wallet of its own. Coins that were just sent need a few minutes. What you have staked or what waits for its block counts later. The wallet lists your payments with their date and their state; the <a href="/blockexplorer/">block explorer</a> shows the same to everybody.</p>`,
        },
      ],
    },
  ],
});

export default questions;
