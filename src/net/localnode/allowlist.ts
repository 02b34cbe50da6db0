/** What may be asked of nodes directly, and on which path. Everything else is refused before anything is sent. */

export type NodePath = "public" | "post";

const POSTS = new Set(["sendrawtransaction", "sendrawtransactionwithmessage"]);

/** As nodes spell them. What would carry a private key, or needs a node's password, isn't among them. */
const PUBLICS = new Set(
  `getcontent getcontents getlastcomments gettags getrawtransactionwithmessagebyid getrawtransactionwithmessage getrawtransaction
  getuserprofile getuserstate getaccountsetting getaddressregistration getusersubscribes getusersubscribers getuserblockings
  getrecommendedposts gettime getmissedinfo gethotposts getmostcommentedfeed getuseraddress search searchlinks searchusers getcomments
  sendcomment getnodeinfo getaddressscores getnotifications getpostscores getpagescores getactivities getrandomcontents
  getrecomendedaccountsbysubscriptions getrecomendedaccountsbyscoresonsimilaraccounts getrecomendedaccountsbyscoresfromaddress
  getrecomendedcontentsbyscoresfromaddress getrecomendedaccountsbytags getboostfeed getboostsbyaddress getprofilefeed getsubscribesfeed

  getblocktransactions getaddressinfo getaddresstransactions gettransactions getblock getblocks getlastblocks getcompactblock
  checkstringtype getstatistic getinfo getcoininfo getpeerinfo getPeerInfo txunspent estimatefee estimatesmartfee gettransaction
  gethierarchicalstrip getprofilecollections gethistoricalstrip getusercontents getcontentstatistic getuserstatistic searchbyhash
  getstatisticbyhours getstatisticbydays getstatisticcontentbyhours getstatisticcontentbydays gettopfeed
  getrecommendedcontentbyaddress gettopaccounts getrecommendedaccountbyaddress getcontentactions getsubscribeschannels
  getaccountearning

  getvendrixaccounts getvendrixoffersbyaddress getvendrixoffersbyroottxhashes getvendrixfeed getvendrixdeals getvendrixoffersdetails
  getvendrixcomplexdeals getvendrixgroups

  getalljury getjuryassigned getjurymoderators

  getbans getfromtotransactions getapps getappscores getappcomments`.split(/\s+/),
);

/** Nothing for a method that no node is asked. */
export function pathFor(method: string): NodePath | undefined {
  if (POSTS.has(method)) return "post";
  return PUBLICS.has(method) ? "public" : undefined;
}
