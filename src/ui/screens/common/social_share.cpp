#include "ui/screens/common/social_share.h"

#include "analytics/rudara_analytics.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/environment.h"
#include "engine/input/input.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/club_info_deep_link.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"

namespace ui {

static std::string GameLink(const std::string& path) {
  return "https://" + core::Environment::At("links").host + "/" + path;
}

void SocialShare::ShareReplay(const std::string& replayUrl) {
  const std::string file = replayUrl.substr(replayUrl.rfind('/') + 1);
  const std::string link = GameLink("replay?replayMatchId=" + file.substr(0, file.find('.')) +
                                    "&replayPlayerId=" + _services->Caches->PlayerCache->PublicId());
  _services->Analytics->ReplayShared(link, "");
  Copy(Localizer::Localize("match_history_share_description", {link}).Text);
}

void SocialShare::ShareFriendBattleInvite() {
  const std::string link = GameLink("invite?id=" + _services->Caches->PlayerCache->PublicId());
  _services->Analytics->GeneratedFriendInviteLink(link);
  Copy(Localizer::Localize("battle_invite_message", {link}).Text);
}

void SocialShare::ShareClubInvite(const std::string& clubId, const std::string& clubName) {
  const std::string link =
      metagame::ClubInfoDeepLink::BuildShareUrl(clubId, _services->Caches->PlayerCache->PublicId());
  Copy(Localizer::Localize("club_share_message", {clubName, link}).Text);
}

void SocialShare::Copy(const std::string& text) const { CopyText(_services, text, "share_copied"); }

void CopyText(const Services& services, const std::string& text, const char* confirmation) {
  input::Input::TextCopied(text);
  configuration::VolatilePreferences::Current().WaitingForShareResponse = true;
  ShowToast(services, confirmation);
}

}  // namespace ui
