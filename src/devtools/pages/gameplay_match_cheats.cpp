/*
 * Builds the Gameplay page and carries out its cheats on the running match. MatchBuilt supplies
 * the client and the match; until then Send and the step do nothing. Buttons for cheat messages
 * fill in a Message and pass it to Send, which adds the ids of the match and the player. Work that
 * goes on, such as repeated inputs, the fake review and the ball machine's times, is done by a
 * step in each frame. The ball machine's times pass through the preferences, where ApplyBarrels
 * saves them and OverrideBallMachineTimes picks them up.
 */
#include "devtools/pages/cheat_pages.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "match/assembly/client/client_match.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/minigame_ball_machine_control_component.h"
#include "match/model/components/minigame_ball_machine_interval_component.h"
#include "match/model/components/official_review_visual_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/simulation/config/rules.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/devtools/debug_hud_view.h"
#include "presentation/devtools/visual_debug_system.h"
#include "ui/screens/match/built_match.h"

namespace devtools {

namespace {

using MatchObjects = match::GameMatcher;
using MatchStates = match::GameStateMatcher;

constexpr const char *kTimeToLand = "pop_a_barrel_time_to_land",
                     *kLeastInterval = "pop_a_barrel_minimum_launch_interval_seconds";

Option HudSwitch(std::string name, EnabledTextFlags section) {
  return Switch(
      std::move(name), {"DebugHUD", 2}, [section] { return DebugHUDView::Shows(section); },
      [section](bool on) {
        // Clears the section's bits, then sets them again if it's on, so the other sections stay
        // as they are. With 0b0110 enabled and section 0b0010, `others` is 0b0100; switching off
        // leaves that, and switching on gives 0b0110.
        const int32_t others = int32_t(DebugHUDView::EnabledText) & ~int32_t(section);
        DebugHUDView::EnabledText = EnabledTextFlags(others | (on ? int32_t(section) : 0));
      });
}

}  // namespace

GameplayMatchCheats::GameplayMatchCheats() {
  using enum match::GameplayFeaturesCheatMessage::Target;
  _built = ui::MatchBuilt.Add([this](const auto& client, const match::ClientMatch& match) {
    _gameplayClient = client;
    _match = &match;
    // A flag left true by the previous match would make ShowReview take a review that is due in
    // the new one as already shown.
    _isReviewShown = false;
  });
  _step = core::Frame::Add(core::Phase::Dispatch, "match cheats", [this] {
    // SendInputs, ShowReview and OverrideBallMachineTimes use `_match` without a check of their
    // own and rely on this one.
    if (!_match) return;
    if (_sendsInput) SendInputs();
    ShowReview();
    OverrideBallMachineTimes();
  });
  // The message is fixed when the page is built and copied into the button; Send adds the ids at
  // the press, when the match is known.
  const auto send = [this](std::string name, Category category, Message message) {
    return Action(std::move(name), std::move(category), [this, message] { Send(message); });
  };
  // Unlike `send`, builds its message at the press, so that it carries the move selected at that
  // moment.
  const auto sendMove = [this](std::string name, Category category, int32_t target) {
    return Action(std::move(name), std::move(category), [this, target] {
      Message message;
      message.AddSignatureToTarget = target;
      message.WhichSignatureMoveToAdd = int32_t(_selectedSignatureMove);
      Send(message);
    });
  };
  // Makes a message with a single field set, chosen by a pointer to member:
  // to(&Message::AddTriggerToTarget, Me) sets only AddTriggerToTarget and leaves the rest at their
  // defaults.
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
  // The rows bound to fields hold pointers into this object. `_page`, `_step` and `_built` are
  // declared after those fields, so they are disconnected before the fields go.
  _page = Add({"Gameplay",
               {Action("Win By Zero", match, [this] { OverrideScore(true, 0); }),
                Action("Lose By Max", match, [this] { OverrideScore(false, 0); }),
                Action("Win By Custom Score", match, [this] { OverrideScore(true, _customScore); }),
                Action("Lose With Custom Score", match, [this] { OverrideScore(false, _customScore); }),
                Number("CustomScore", match, {0, 20, 1}, &_customScore),
                send("Cancel", match, cancel),
                Action("Force Opponent Forfeit", match, [this] { ForceForfeit(); }),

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

// Does nothing until a match has been built. `message` is a copy, so the ids filled in here don't
// stay in the button that sent it.
void GameplayMatchCheats::Send(Message message) const {
  if (!_gameplayClient || !_match) return;
  message.MatchId = _match->Match().MatchId;
  message.SenderId = _match->LocalPlayer().PlayerId;
  _gameplayClient->SendGameplayFeaturesCheatMessage(message);
}

void GameplayMatchCheats::OverrideScore(bool wins, int32_t score) const {
  Message message;
  message.OverrideMatchScore = true;
  message.WinMatch = wins;
  message.CustomScore = score;
  Send(message);
}

// Forfeits on the opponent's behalf by sending a forfeit input with the opponent's id. It travels
// as an input and not through Send, hence the check for a match here.
void GameplayMatchCheats::ForceForfeit() const {
  if (!_gameplayClient || !_match) return;
  const match::ForfeitInputComponent forfeit(0, _match->Opponent().Id);
  _gameplayClient->SendInputs(match::InputMessage({forfeit}));
}

void GameplayMatchCheats::AddInput() {
  if (std::ranges::find(_inputsToAdd, _inputToAdd) == _inputsToAdd.end()) _inputsToAdd.push_back(_inputToAdd);
}

// Sends empty inputs to the server, past the local simulation, to see how the server handles them.
void GameplayMatchCheats::SendInputs() {
  // Without "Every Frame?" this clears the flag, so a press of Send sends once. With it, sending
  // goes on until Send is pressed again or the switch is turned off, which lets one last round
  // through.
  _sendsInput = _sendInputEveryFrame;
  if (!_gameplayClient) return;
  const match::Contexts& contexts = _match->Contexts();
  const int16_t self = _match->LocalPlayer().Id;
  match::InputMessage message;
  // The rally's number is on the game state and the tick on the player, so both entities are
  // needed; if either is missing, the message stays empty.
  for (const match::GameStateEntity& state :
       contexts.gameState.GetGroup(MatchStates::AllOf(MatchStates::GameState, MatchStates::RallyCounter)))
    for (const match::GameEntity& player : contexts.game.GetEntitiesWithPlayer(self))
      match::ForEachInputKind([&](auto kind) {
        if (std::ranges::find(_inputsToAdd, kind.Type) == _inputsToAdd.end()) return;
        typename decltype(kind)::Component input;
        // Meant for the tick after the player's current one: at tick 120 the input is for 121.
        input.SimulationTick = player.clock().Tick + 1;
        input.OwnerId = self;
        // Inputs that belong to a rally are wrapped with its number; the branch is chosen at
        // compile time for each kind.
        if constexpr (kind.Scope == match::InputScope::Rally)
          message.Inputs.emplace_back(
              match::RallyIdentifiedInputMessage(state.rallyCounter().Rally, std::move(input)));
        else
          message.Inputs.emplace_back(std::move(input));
      });
  if (message.Inputs.empty()) return;
  // The same message goes out twice, with the same ticks. The count is of inputs, not messages:
  // three inputs sent twice add 6.
  for (int times = _sendInputTwice ? 2 : 1; times > 0; --times) {
    _gameplayClient->SendInputs(message);
    _inputsSent += int32_t(message.Inputs.size());
  }
}

// Fakes an official review at a side line between a point and the next serve. The match's state doesn't
// change.
void GameplayMatchCheats::ShowReview() {
  const match::Contexts& contexts = _match->Contexts();
  // Leaves out a real official review and the end of the match, so that the fake one doesn't run
  // alongside them.
  const auto points =
      contexts.gameState.GetGroup(MatchStates::AllOf(MatchStates::LocalGameState, MatchStates::Point)
                                      .NoneOf(MatchStates::OfficialReview, MatchStates::EndGame));
  const bool isDue = _fakeVar && !points.IsEmpty();
  // Stores the new state and compares the old one with it, so the cameras are told only when it
  // changes. Otherwise each frame would show the review again, with a new random place.
  if (std::exchange(_isReviewShown, isDue) == isDue) return;
  const match::Rules& rules =
      *contexts.gameState.GetGroup(MatchStates::AllOf(MatchStates::GameState, MatchStates::Rules))
           .Single()
           .rules()
           .Rules;
  const auto self = contexts.game.GetEntitiesWithPlayer(_match->LocalPlayer().Id);
  // Which way the opponent's side lies along z: a player at z = -11 looks towards positive z, so
  // `ahead` is 1 and the mark lies at z = 4; from z = 11 it lies at -4.
  const float ahead = self.Single().position().Position.z < 0 ? 1 : -1;
  constexpr float farthest = 0.15f, behindNet = 4;  // metres
  core::Vector2 place{rules.CourtProperties().SinglesCourtRect().XMax(), behindNet * ahead};
  if (_fakeVarMark == FakeVarMarkPlacement::RandomNearLine)
    place.x += core::SharedRandom::Range(-farthest, farthest);
  for (const match::GameEntity& visual : contexts.game.GetGroup(MatchObjects::OfficialReviewVisual)) {
    presentation::IOfficialReviewCameraView& view = *visual.officialReviewVisual().View;
    isDue ? view.Show({.Alignment = {0, ahead}, .Position = place}, {0, 0, ahead}) : view.Hide();
  }
}

void GameplayMatchCheats::ApplyBarrels() const {
  // The fields are 0 until their rows are edited; such a value is skipped and leaves the stored
  // one alone.
  if (_timeToLand > 0) core::Preferences::SetFloat(kTimeToLand, _timeToLand);
  if (_minimumLaunchIntervalSeconds > 0)
    core::Preferences::SetFloat(kLeastInterval, _minimumLaunchIntervalSeconds);
  core::Preferences::Save();
}

// Overrides the ball machine's times. Runs each frame, because each interval of the match sets them anew.
void GameplayMatchCheats::OverrideBallMachineTimes() const {
  const match::Contexts& contexts = _match->Contexts();
  if (contexts.gameState.GetGroup(MatchStates::PopABarrelInterval).IsEmpty()) return;
  // Read from the preferences in each frame of an interval, so applying or resetting takes effect
  // at once and saved values last beyond a restart.
  const float timeToLand = core::Preferences::GetFloat(kTimeToLand),
              leastInterval = core::Preferences::GetFloat(kLeastInterval);
  for (match::GameEntity& machine : contexts.game.GetGroup(MatchObjects::AllOf(
           MatchObjects::MinigameBallMachineControl, MatchObjects::MinigameBallMachineInterval))) {
    if (timeToLand > 0) machine.minigameBallMachineControl().TimeToLand = timeToLand;
    // The component counts in ticks: with a fixed step of 0.02 s, 0.5 s become 25.
    if (leastInterval > 0)
      machine.minigameBallMachineInterval().MinimumLaunchIntervalTicks =
          core::SecondsToTicks(leastInterval, contexts.time.FixedStep);
  }
}

}  // namespace devtools
