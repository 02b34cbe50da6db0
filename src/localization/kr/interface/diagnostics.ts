/** The check of the video servers. */
import type { Catalogue } from "../../texts";

/**
 * Words the check of the video servers: whether videos play and whether one can sign in.
 */
export const texts = (): Catalogue => ({
  diagnose_about: "동영상이 보이지 않거나 업로드되지 않으면 동영상 서버가 응답하는지 여기서 확인하세요. 몇 초면 됩니다",
  diagnose_noList: "서버 목록을 가져오지 못했습니다.",
  diagnose_plays: "재생됨",
  diagnose_playsNot: "재생되지 않음",
  diagnose_noVideos: "동영상이 없습니다",
  diagnose_in: "로그인할 수 있습니다",
  diagnose_out: "로그인할 수 없습니다",
  // `{ errors: 2, all: 7 }` gives "서버 7대 가운데 2대에 문제가 있습니다".
  diagnose_result: ({ errors, all }) => `서버 ${all}대 가운데 ${errors}대에 문제가 있습니다`,
});
