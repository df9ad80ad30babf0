#pragma once

#include "engine/core/task.h"
#include "metagame/caches/friends_cache.h"
#include "metagame/social/metagame_battle_requests_client.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/option_row.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/match/match_terms.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/theme/widgets.h"

namespace analytics {
struct FriendMatchInvitation;
}

namespace ui {

class PlayerRowView;
class Toggle;

// The terms of a match between two friends: one of them proposes it, the other accepts or refuses.
class FriendlyMatchPopupView : public PopupView {
 public:
  static FriendlyMatchPopupView& Create();

  core::Event<> SendClicked, AcceptClicked, RefuseClicked;

  struct Tour {
    std::string Id;
    LocalizedString Name;
  };
  struct Proposal {
    std::string TourId;
    MatchTerms Terms;
  };
  void Setup(const Services& services, const metagame::FriendInfo& opponent, std::vector<Tour> tours,
             int32_t highestLevel);
  void HideTours();  // hides the choice of a tour; the first one is used
  // `fixedLevel`: the level cap that operators have chosen for everybody. 0: none.
  void SetupCreating(int32_t fixedLevel);
  void SetupResponding(const Proposal& proposal);
  void SetWaiting(bool isWaiting);  // while waiting, the player can't change anything

  Proposal GetProposal() const;
  bool IsMuted() const;

 private:
  void SetupOptions(const Proposal& proposal);

  bool _isCreating = true;
  int32_t _fixedLevel = 0, _highestLevel = 0;
  std::vector<Tour> _tours;
  core::Ref<PlayerRowView> _opponent;
  core::Ref<OptionRow> _maxCardLevel, _tour, _strings;
  core::Ref<core::SceneObject> _request, _response, _muting;
  core::Ref<Toggle> _mute;
  core::Ref<RectTransform> _waiting;
};

class FriendlyMatchPopupViewController : public PopupViewController<FriendlyMatchPopupView> {
 public:
  // `challenge` is the one that the player answers. Without it, the player makes their own. If the friend's
  // challenge arrives meanwhile, the player answers that one after all.
  FriendlyMatchPopupViewController(const HubRef& hub, metagame::FriendInfo opponent,
                                   std::optional<metagame::BattleRequestInfo> challenge);

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override;
  void OnApplicationPause(bool pause) override;
  void SetBusy(bool isBusy);  // meanwhile the popup can't be closed

  const HubRef _hub;

 private:
  void OnSend() { Send().Forget(); }
  void OnAccept();
  void OnRefuse();
  core::Task<> Send();
  core::Task<> Accept();
  core::Task<> TellIfOffline();
  core::Task<> Refuse();
  core::Task<> Withdraw();
  core::Task<> Mute();
  core::Task<bool> LoadChampions();
  core::Task<bool> LoadCourt();
  void Answer(metagame::BattleRequestInfo challenge);
  void OnReceived(const metagame::BattleRequestInfo& challenge);
  void OnCancelled(const std::optional<metagame::BattleRequestInfo>& challenge);
  void OnFound(const core::Task<metagame::FoundMatch>& match);
  void OnNotFound();
  core::Task<metagame::FoundMatch> WaitForMatch();
  void StopWaiting();
  void PlayMusic();
  void ResetMusic();
  int32_t LevelCap() const;
  void Report(void (analytics::RudaraAnalytics::*report)(const analytics::FriendMatchInvitation&)) const;

  const metagame::FriendInfo _opponent;
  std::optional<metagame::BattleRequestInfo> _challenge;  // the friend's
  std::string _matchId;                                   // of the current challenge; empty: none
  bool _isBusy = false, _isWaiting = false;               // `_isWaiting`: for a match
  std::optional<MusicState> _formerMusic;                 // set while the popup plays its own music
};

// For builds that are only for matches between friends.
class WhiteLabelFriendlyMatchPopupViewController final : public FriendlyMatchPopupViewController {
 public:
  using FriendlyMatchPopupViewController::FriendlyMatchPopupViewController;

 protected:
  void Present() override;

 private:
  core::Task<> Prepare();
};

// Without `challenge`, uses the one that this friend has made, if any.
std::shared_ptr<FriendlyMatchPopupViewController> CreateFriendlyMatchPopupViewController(
    const HubRef& hub, metagame::FriendInfo opponent,
    std::optional<metagame::BattleRequestInfo> challenge = std::nullopt);

// Shows incoming challenges: over any tab, one at a time, and only when nothing else covers the hub.
// Withdraws the player's own challenges if nobody waits for their matches any more.
class FriendChallenges : public core::Object {
 public:
  explicit FriendChallenges(const HubRef& hub);

 private:
  void OnReceived(const metagame::BattleRequestInfo& challenge);
  void OnLoaded(const metagame::MetagameBattlesRequestCache&) { ShowAll().Forget(); }
  core::Task<> ShowAll();
  void WithdrawOwn() const;
  bool IsHubBusy() const;

  const HubRef _hub;
  bool _isShowing = false;
};

}  // namespace ui
