/*
 * Runs a recorded match on a local server and builds the screens around it. The constructor starts
 * the server; once that has prepared the match, Show creates the client match, its handler and the
 * controls. The handler then reports back through OnStarted, which ends the loading screen, and
 * OnEnded, which leads to either the caller's end screen or a celebration followed by a simple
 * result. Leaving and watching again are only raised as events, so the owner decides what happens
 * to this object.
 */
#include "app/client/watched_replay.h"

#include "engine/animation/animator.h"
#include "engine/core/frame.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/factory/replay_match.h"
#include "match/assembly/local/local_match.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "match/netcode/replay/replay.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/progress/trophy_road_cache.h"
#include "modes/replay/replay_controls_view.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/endmatch/end_match_camera.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/short_lived_message_view.h"
#include "ui/screens/endmatch/ended_match.h"
#include "ui/screens/match/celebration.h"
#include "ui/screens/match/end_match_screen.h"
#include "ui/screens/match/shown_match.h"

namespace app {

namespace {

void ShowMessage(std::string_view key) {
  constexpr float height = 0.3f;
  ui::ShortLivedMessageView::Create("ReplayMessage", height)
      .Setup(ui::Localizer::Localize(key).Text, nullptr);
}

}  // namespace

WatchedReplay::WatchedReplay(const match::Replay& replay, std::string_view ownerId,
                             const ui::Services& viewer, std::shared_ptr<match::IReplayAnalytics> analytics)
    : _viewer(viewer),
      _analytics(std::move(analytics)),
      _stats(std::make_shared<match::ReplayDivergenceStats>()),
      _cameras(std::make_shared<presentation::ICameraSideControl>()),
      _keysStep(core::Frame::Add(core::Phase::Dispatch, "replay keys", [this] { _keys.Update(); })) {
  _keys.EscapeKeyUp = [this] { OnBackKey(); };
  const match::LocalMatchContent& content = *viewer->MatchFactory->Local();
  const match::TerrainType terrain = content.Tours->GetTerrainTypeByTourId(replay.MatchData.TourId);
  // The server gets its own copy of the replay, so the caller's needn't outlive this constructor.
  // _stats is shared with the match's settings, and Stats() reads the same object.
  _local = core::Make<match::LocalMatch>(
      content.Server,
      match::ReplayMatchSettings(content.Server, *content.Items, std::make_shared<match::Replay>(replay),
                                 _stats, terrain),
      nullptr);
  _loading.emplace(_viewer->Wireframe, "watched_replay");  // only now, as broken replays throw above
  // Null if the owner didn't play in this match; the first player's side is shown then.
  const match::PlayerGameplayProfile* owner = replay.MatchData.FindProfile(ownerId);
  _local->Connect([this, shown = owner ? owner->PlayerId : replay.MatchData.P1.PlayerId](
                      const match::MatchData& match) { Show(match, shown); });
}

// Each part may be missing, as the player can leave before the match is prepared or before it has
// a result.
WatchedReplay::~WatchedReplay() {
  if (_handler) _handler->Destroy();
  if (_result) _result->Destroy();
  if (_screen) _screen->Destroy();
}

match::Contexts* WatchedReplay::Contexts() const {
  // The handler is first created in Show, so there are no contexts before that.
  return _handler ? &_handler->Match().Contexts() : nullptr;
}

void WatchedReplay::Show(const match::MatchData& match, const std::string& shownPlayerId) {
  // The callback holds a Ref and checks it, because a cancellation may arrive after this object is
  // gone. OnLeave comes last, since whoever listens to Left may let go of the replay.
  _local->Client()->OnMatchCancelled([self = core::Ref<WatchedReplay>(this)] {
    if (!self) return;
    ShowMessage("invalid_replay");
    self->OnLeave();
  });
  match::ClientMatch::Settings settings = _local->ClientSettings(match);
  settings.PublicId = shownPlayerId;
  // The match and the control buttons share this object: a button raises an event on it, and the
  // match's camera side receives it.
  settings.Services.Provide(_cameras);
  if (_viewer->Caches)
    settings.Services.Provide<metagame::ITrophyRoadCache>(_viewer->Caches->TrophyRoadCache);
  // Has to come before the settings are moved into the client match below.
  const auto shown = ui::Present(settings, _viewer);
  _handler = core::Make<match::ReplayMatchHandler>(
      _viewer->MatchFactory->CreateClientMatch(std::move(settings)), this, _analytics);
  _screen = shown->Screen();
  _endCamera = shown->EndCamera();
  _flipper = shown->ArenaFlipper();
  // The order matters from here on: CreateControls reads the players from _handler and attaches
  // its view to _screen, so both have to be set, and the screen is presented once it is complete.
  _screen->SetMatchHandler(_handler);
  CreateControls();
  _screen->PresentImplementation();
}

void WatchedReplay::CreateControls() {
  const match::ClientMatch& match = _handler->Match();
  _controls = &modes::ReplayControlsView::Create(_screen->TView().GetTransform(), match.LocalPlayer().Name,
                                                 match.Opponent().Name);
  // Share is read at this point, so the owner has to set it before the server has prepared the
  // match. Changing it later has no effect on these controls.
  _controls->Setup({.Exit = [this] { OnLeave(); },
                    .Pause = [this] { SetPaused(true); },
                    .Resume = [this] { SetPaused(false); },
                    .HomeCamera = [this] { _cameras->HomeSideCamera.Raise(); },
                    .OpponentCamera = [this] { _cameras->OpponentSideCamera.Raise(); },
                    .DisabledCamera = [] { ShowMessage("replay_disable_swap_camera_on_pause_error"); },
                    .Share = Share});
}

// A pause has to reach three things: the server that plays the recording, the client's loop, and
// the characters' animators, which are switched separately. Resuming undoes the same three.
void WatchedReplay::SetPaused(bool paused) {
  using G = match::GameMatcher;
  match::ClientMatch& match = _handler->Match();
  _local->Server()->SetPaused(paused);
  paused ? match.Loop().Stop() : match.Loop().Start();
  for (const match::GameEntity& player : match.Contexts().game.GetGroup(G::CharacterVisual))
    player.characterVisual().Visual->Animator().SetEnabled(!paused);
}

// Once the result shows, this first closes whatever is open over it.
void WatchedReplay::OnBackKey() { _end ? _screen->OnApplicationBackKeyPressed() : OnLeave(); }

void WatchedReplay::OnStarted() { _loading.reset(); }

void WatchedReplay::OnEnded(const match::ReplayMatchEndedMessage& message) {
  // Builds one player's result from three sources: the profile, the server's boosters and the
  // message. Scores and forfeits are looked up by team, so with 7 for the player's team and 5 for
  // the other, `own` gets 7 and `others` 5.
  const auto resultOf = [&](const match::PlayerGameplayProfile& player) {
    match::EndMatchPlayerResult result{
        .PublicId = player.PlayerId, .PlayerName = player.Name, .Trophies = player.Trophies};
    // PlayerId here takes the profile's Id, while the profile's PlayerId went into PublicId above.
    // The boosters are found by Id, the results of the end screen by PublicId.
    result.PlayerId = player.Id;
    for (const match::GameEntity& holder :
         _local->Server()->Contexts().game.GetEntitiesWithBoosters(player.Id))
      for (const auto& [id, available, consumed] : holder.boosters().EquippedBoosters)
        result.Boosters.push_back({id, available, consumed});
    // A team that the message doesn't mention keeps the default score, and below it counts as not
    // having forfeited.
    const auto score = message.scores.find(player.Team);
    if (score != message.scores.end()) result.Score = static_cast<int16_t>(score->second);
    const auto forfeited = message.forfeited.find(player.Team);
    result.Forfeited = forfeited != message.forfeited.end() && forfeited->second;
    return result;
  };
  const match::PlayerGameplayProfile &player = _handler->Match().LocalPlayer(),
                                     &opponent = _handler->Match().Opponent();
  const match::EndMatchPlayerResult own = resultOf(player), others = resultOf(opponent);
  // The controls are held by a Ref, which may be empty by now. Pausing or switching cameras makes
  // no sense once the match is over.
  if (_controls) _controls->SetActiveStateTo(false);
  _screen->OnMatchEnded();
  // The callbacks below run after the celebration, when the replay may have been closed already,
  // so they check this Ref first.
  const core::Ref<WatchedReplay> self(this);
  if (CreateEndScreen) {
    // Setting _end also changes the back key: from now on it goes to the screen instead of leaving
    // directly.
    _end = CreateEndScreen({.Player = player,
                            .Opponent = opponent,
                            .TourId = _handler->Match().Match().TourId,
                            .Camera = _endCamera,
                            .Celebrated = [self] {
                              if (self) self->FlipToPlayer();
                            }});
    _end->SetupActions(nullptr, [this] { OnLeave(); });
    _end->SetupResults({{own.PublicId, own}, {others.PublicId, others}});
    return _end->Show({}, _screen);
  }
  // Kept in fields because ShowResult runs later, when the message and the locals of this method
  // are gone.
  _isWon = own.WonAgainst(others);
  _player = {player.Name, presentation::ChampionOf(player, true, *_viewer->ItemAssets), own.Score};
  _opponent = {opponent.Name, presentation::ChampionOf(opponent, false, *_viewer->ItemAssets), others.Score};
  // The winner is celebrated, whichever side is shown: if the shown player has 5 points and loses
  // to 7, _isWon is false and the opponent's champion is used.
  ui::Celebrate(*_endCamera, Sounds, _isWon, (_isWon ? _player : _opponent).Champion.Look, [self] {
    if (self) self->ShowResult();
  });
}

// Shows the result from the shown player's side, whichever camera was used last.
void WatchedReplay::FlipToPlayer() { _flipper->FlipForPlayer(_handler->Match().LocalPlayer().Id); }

void WatchedReplay::ShowResult() {
  FlipToPlayer();
  _result = core::Make<presentation::ResultViewController>(_isWon, _player, _opponent);
  _result->TView().HideSwipeSettings();
  _result->TView().OfferToWatchAgain();
  // Passes the result's events on as this object's own, so the owner hears of them in the same way
  // as when the player leaves during the match.
  _result->PlayAgain.Add<&WatchedReplay::WatchAgain>(this);
  _result->Left.Add<&WatchedReplay::Left>(this);
  _screen->PresentViewController(_result);
}

}  // namespace app
