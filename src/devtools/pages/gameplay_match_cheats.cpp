#include "devtools/pages/cheat_pages.h"
#include "engine/core/preferences.h"
#include "engine/core/time.h"
#include "match/assembly/client/client_match.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "presentation/devtools/debug_hud_view.h"
#include "presentation/devtools/visual_debug_system.h"
#include "ui/screens/match/built_match.h"

namespace devtools {

namespace {

constexpr const char *kTimeToLand = "pop_a_barrel_time_to_land",
                     *kLeastInterval = "pop_a_barrel_minimum_launch_interval_seconds";

Option HudSwitch(std::string name, EnabledTextFlags section) {
  return Switch(
      std::move(name), {"DebugHUD", 2}, [section] { return DebugHUDView::Shows(section); },
      [section](bool on) {
        const int32_t others = int32_t(DebugHUDView::EnabledText) & ~int32_t(section);
        DebugHUDView::EnabledText = EnabledTextFlags(others | (on ? int32_t(section) : 0));
      });
}

}  // namespace

GameplayMatchCheats::GameplayMatchCheats() {
  using enum match::GameplayFeaturesCheatMessage::Target;
  _built = ui::MatchBuilt.Add([this](const auto& client, const match::ClientMatch& match) {
    _gameplayClient = client;
    _matchId = match.Match().MatchId;
    _playerId = match.LocalPlayer().PlayerId;
  });
  const auto send = [this](std::string name, Category category, Message message) {
    return Action(std::move(name), std::move(category), [this, message] { Send(message); });
  };
  const auto sendMove = [this](std::string name, Category category, int32_t target) {
    return Action(std::move(name), std::move(category), [this, target] {
      Message message;
      message.AddSignatureToTarget = target;
      message.WhichSignatureMoveToAdd = int32_t(_selectedSignatureMove);
      Send(message);
    });
  };
  const auto to = [](int32_t Message::*field, int32_t target) {
    Message message;
    message.*field = target;
    return message;
  };
  Message cancel;
  cancel.CancelMatch = true;

  const Category match{"Match", 1}, gameplay{"Gameplay", 3}, bullseye{"Bullseye", 4},
      move{"SignatureMove", 5}, trigger{"Signature Move Trigger", 6}, barrels{"Pop A Barrel", 7},
      input{"Gameplay Input", 8}, time{"Time Scale", 9}, review{"VAR", 10};
  _page = Add({"Gameplay",
               {Action("Win By Zero", match, [this] { OverrideScore(true, 0); }),
                Action("Lose By Max", match, [this] { OverrideScore(false, 0); }),
                Action("Win By Custom Score", match, [this] { OverrideScore(true, _customScore); }),
                Action("Lose With Custom Score", match, [this] { OverrideScore(false, _customScore); }),
                Number("CustomScore", match, {0, 20, 1}, &_customScore),
                send("Cancel", match, cancel),
                Action("Force Opponent Forfeit", match, [this] { _forcesForfeit = true; }),

                HudSwitch("Toggle Sign. Moves", EnabledTextFlags::SignatureMove),
                HudSwitch("Toggle Character Skill", EnabledTextFlags::CharacterSkill),
                HudSwitch("Toggle Boss Stats", EnabledTextFlags::BossStats),
                HudSwitch("Toggle Adj. Score", EnabledTextFlags::AdjustedScore),
                HudSwitch("Toggle Swipe", EnabledTextFlags::SwipeText),
                HudSwitch("Toggle RemoteConfig", EnabledTextFlags::RemoteConfigText),
                Switch("Toggle Positions", {"DebugHUD", 2}, &VisualDebugSystem::IsShown),

                Action("Force Disconnect", gameplay,
                       [this] {
                         if (_gameplayClient) _gameplayClient->ForceDisconnect();
                       }),

                Number("BullseyeCustomScore", bullseye, {0, 1000, 10}, &_bullseyeCustomScore),
                Action("Win Bullseye With CustomScore", bullseye,
                       [this] { OverrideScore(true, _bullseyeCustomScore); }),

                Choice("Selected Signature Move", move, &_selectedSignatureMove),
                sendMove("Add To Me", move, Me),
                sendMove("Add To Opponent", move, Opponent),
                send("Remove From Me", move, to(&Message::RemoveSignatureMoveToTarget, Me)),
                send("Remove From Opponent", move, to(&Message::RemoveSignatureMoveToTarget, Opponent)),
                send("Smaller Stacks", move, to(&Message::MakeTargetMaxStackSmaller, Everyone)),
                send("My Deck Is Stronger", move, to(&Message::MakeTargetHaveStrongestDeck, Me)),
                send("My Deck Is Weaker", move, to(&Message::MakeTargetHaveStrongestDeck, Opponent)),
                send("Trigger My SignatureMove", trigger, to(&Message::AddTriggerToTarget, Me)),
                send("Trigger Opponent SignatureMove", trigger, to(&Message::AddTriggerToTarget, Opponent)),
                send("Trigger All Signature Moves", trigger, to(&Message::AddTriggerToTarget, Everyone)),
                send("Remove My Trigger", trigger, to(&Message::RemoveTriggerToTarget, Me)),
                send("Remove Opponent Trigger", trigger, to(&Message::RemoveTriggerToTarget, Opponent)),
                send("Remove All Triggers", trigger, to(&Message::RemoveTriggerToTarget, Everyone)),

                Number("Pop A Barrel Time To Land", barrels, {0.5, 2, 0.1}, &_timeToLand),
                Number("PopABarrelMinimumLaunchIntervalSeconds", barrels, {0.1, 10, 0.1},
                       &_minimumLaunchIntervalSeconds),
                Action("Apply Pop A Barrel Customization", barrels, [this] { ApplyBarrels(); }),
                Action("Reset Pop A Barrel Customization", barrels,
                       [] {
                         core::Preferences::Delete(kTimeToLand);
                         core::Preferences::Delete(kLeastInterval);
                         core::Preferences::Save();
                       }),

                Choice("To Add", input, &_inputToAdd),
                Switch("Every Frame?", input, &_sendInputEveryFrame),
                Switch("Twice Each Frame?", input, &_sendInputTwice),
                Action("Add to List", input, [this] { AddInput(); }),
                Action("Clear List", input, [this] { _inputsToAdd.clear(); }),
                Action("Send", input, [this] { _sendsInput = !_sendsInput; }),
                Line("Inputs", input,
                     [this] {
                       std::string names;
                       for (const match::InputMessageType type : _inputsToAdd)
                         names += ";" + std::string(core::Name(type));
                       return names;
                     }),
                Line("Status", input, [this] { return std::to_string(_inputsSent) + " sent"; }),

                Number(
                    "Time Scale", time, {0.1, 10, 0.1}, [] { return core::Time::Scale(); },
                    [](double scale) { core::Time::SetScale(float(scale)); }),

                Switch("Fake VAR On Every Point", review, &_fakeVar),
                Choice("Fake VAR Mark", review, &_fakeVarMark)}});
}

void GameplayMatchCheats::Send(Message message) const {
  if (!_gameplayClient) return;
  message.MatchId = _matchId;
  message.SenderId = _playerId;
  _gameplayClient->SendGameplayFeaturesCheatMessage(message);
}

void GameplayMatchCheats::OverrideScore(bool wins, int32_t score) const {
  Message message;
  message.OverrideMatchScore = true;
  message.WinMatch = wins;
  message.CustomScore = score;
  Send(message);
}

void GameplayMatchCheats::AddInput() {
  if (std::ranges::find(_inputsToAdd, _inputToAdd) == _inputsToAdd.end()) _inputsToAdd.push_back(_inputToAdd);
}

void GameplayMatchCheats::ApplyBarrels() const {
  if (_timeToLand > 0) core::Preferences::SetFloat(kTimeToLand, _timeToLand);
  if (_minimumLaunchIntervalSeconds > 0)
    core::Preferences::SetFloat(kLeastInterval, _minimumLaunchIntervalSeconds);
  core::Preferences::Save();
}

}  // namespace devtools
