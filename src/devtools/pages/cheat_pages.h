#pragma once

#include "configuration/in_game_ads_debug.h"
#include "devtools/menu/option.h"
#include "devtools/pages/developer_session.h"
#include "match/model/signature_move_type.h"
#include "match/netcode/messages/input_message_type.h"
#include "metagame/model/events/tickets.h"
#include "presentation/boards/gadsme_sdk.h"

namespace match {
class ClientMatch;
class GameplayClient;
struct GameplayFeaturesCheatMessage;
}  // namespace match
namespace platform {
class PopupTool;
}

// The pages of the developers' menu. Each page, with its values, lasts as long as its object.
namespace devtools {

class CurrencyCheats {
 public:
  explicit CurrencyCheats(DeveloperSession& session);

 private:
  metagame::TicketKind _ticketKind{};
  bool _free = false;
  int32_t _amount = 0;
  core::Connection _page;
};

class EventsCheats {
 public:
  explicit EventsCheats(DeveloperSession& session);

 private:
  int32_t _players = 1, _bracketPosition = 1, _towerFloor = 0, _freeKickScore = 5, _bossModeStage = 1;
  core::Connection _page, _list;
};

class TourCheats {
 public:
  explicit TourCheats(DeveloperSession& session);

 private:
  int32_t _trophies = 0;
  core::Connection _page;
};

class MigrationCheats {
 public:
  explicit MigrationCheats(DeveloperSession& session);

 private:
  int32_t _trophies = 0;
  core::Connection _page;
};

// For ads on the boards along courts. Overrides apply from the next start on, and only in programs for
// developers.
class InGameAdsCheats {
 public:
  explicit InGameAdsCheats(DeveloperSession& session);

 private:
  configuration::InGameAdsDebug _settings = configuration::InGameAdsDebug::Load();
  presentation::GadsmeAdChannels _eventChannel = presentation::GadsmeAdChannels::NoChannel;
  core::Connection _page;
};

ENUM(WildcardKind, int32_t, Common, Rare, Epic, Character, String)

class WildcardCheats {
 public:
  explicit WildcardCheats(DeveloperSession& session);

  static std::string_view IdOf(WildcardKind kind);  // the booster's id; empty for an invalid value
  static int32_t GetQuantity(const DeveloperSession& session, WildcardKind kind);
  static int32_t GetCap(const DeveloperSession& session, WildcardKind kind);

 private:
  WildcardKind _kind = WildcardKind::Common;
  int32_t _amount = 1;
  core::Connection _page;
};

// Where the ball's mark is in a made-up line review.
ENUM(FakeVarMarkPlacement, int32_t, OnTheLine, RandomNearLine)

// For the running match. Only development servers obey these cheats, and even they don't change the score.
class GameplayMatchCheats {
 public:
  GameplayMatchCheats();

 private:
  using Message = match::GameplayFeaturesCheatMessage;
  void Send(Message message) const;
  void OverrideScore(bool wins, int32_t score) const;
  void ForceForfeit() const;
  void AddInput();
  void SendInputs();
  void ShowReview();
  void ApplyBarrels() const;
  void OverrideBallMachineTimes() const;

  core::Ref<match::GameplayClient> _gameplayClient;
  core::Ref<const match::ClientMatch> _match;
  int32_t _customScore = 0, _bullseyeCustomScore = 200, _inputsSent = 0;
  bool _sendInputEveryFrame = false, _sendInputTwice = false, _sendsInput = false, _fakeVar = false,
       _isReviewShown = false;
  float _timeToLand = 0, _minimumLaunchIntervalSeconds = 0;
  match::SignatureMoveType _selectedSignatureMove{};
  match::InputMessageType _inputToAdd = match::InputMessageType::EmojiInput;
  std::vector<match::InputMessageType> _inputsToAdd;
  FakeVarMarkPlacement _fakeVarMark = FakeVarMarkPlacement::OnTheLine;
  core::Connection _built, _step, _page;
};

// Shows popups on the home screen that would otherwise wait for their occasion.
class PopupsCheat {
 public:
  explicit PopupsCheat(DeveloperSession& session);

 private:
  void ShowFeaturedString() const;
  void ShowRollingOffer() const;
  platform::PopupTool* OperatorsPopups() const;  // null without a session
  void ShowPopupsWithTag(const ui::HubContext& context) const;

  const DeveloperSession& _session;
  std::string _popupTrigger = "ForceTriggerPopupTool", _popupTag = "sale", _fakeRollingOfferResponse;
  int32_t _featuredStringToShow = 0, _fakeLeagueRankUpInitialRank = 10, _fakeLeagueRankUpMatchPoints = 3000;
  bool _showsFakeLeagueRankUp = false;
  core::Connection _page;
};

}  // namespace devtools
