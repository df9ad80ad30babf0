/*
 * Runs one match from its options and shows it in one frame. The constructor picks a mode.
 * Practice, drills, barrels, free kicks, bullseye and the first lesson each have an object that
 * brings its own match; local, guided, staged and online matches get client settings and all go
 * through Show, which builds the shown match, the result screen and the handler. Match() hides
 * this difference from the queries below it. The player's wishes at the end leave through the
 * events PlayAgain and Left.
 */
#include "app/client/played_match.h"

#include "analytics/analytics_adapters.h"
#include "app/client/auto_player.h"
#include "app/client/client_matches.h"
#include "app/client/local_bullseye.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/input/input.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/client/match_handler.h"
#include "match/assembly/factory/sandbox_match.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/local/onboard_match_handler.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/pop_a_barrel_end_game_component.h"
#include "match/model/components/pop_a_barrel_game_state_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "match/netcode/replay/replay.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/items/metagame_signature_moves_config.h"
#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/free_kick/free_kick_hud.h"
#include "modes/tutorial/court_lesson.h"
#include "presentation/assembly/match_art.h"
#include "presentation/effects/arena_video_player_controller.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/freekick/free_kick_match.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/result_screen.h"
#include "ui/screens/popabarrel/pop_a_barrel_match.h"
#include "ui/screens/practice/drills.h"
#include "ui/screens/practice/practice.h"
#include "ui/screens/tutorial/first_lesson.h"

namespace app {

namespace {

constexpr const char* kPlayersCharacter = "53172691-7421-4652-81ea-b91be4bd8fe5";
constexpr const char* kOpponentsCharacter = "a1127ba0-4f79-4043-a161-1a28bedfd336";

// Adds the character's skills to a preset of attributes, which is the same for all characters.
match::AttributesWrapper WithSkills(match::AttributesWrapper attributes, const char* character) {
  // The aggregator works on items, so the character goes in as a list with one item.
  const std::array items{match::PlayerItem{.Id = character}};
  // Assigns a new object instead of writing through the old pointer, so that a preset which shares
  // the old one stays unchanged.
  attributes.CharacterSkills = std::make_shared<match::CharacterSkillsAttributes>(
      metagame::PhysicsAggregator(*MatchContent().Items).GetCharacterSkillsAttribute(items));
  return attributes;
}

std::vector<match::PlayerItem> StarterString() {
  return {
      {.Id = std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID), .Type = match::ItemType::STRING}};
}

std::vector<match::PlayerBooster> EnergyDrinks() {
  constexpr int32_t amount = 3;
  return {{std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId), amount, 0}};
}

}  // namespace

// The ways out of the match. No-op once the match is gone.
class PlayedMatch::Navigation final : public match::IMatchNavigation {
 public:
  explicit Navigation(PlayedMatch* match) : _match(match) {}
  void ExitMatch() override { Leave(); }
  void Leave() override {
    if (_match) _match->Left();
  }
  // Unlike the two methods above, this asks for another match instead of leaving.
  void Cancel() override {
    if (_match) _match->PlayAgain();
  }
  void RequestPresentMatchWarning(std::string_view textKey) override {
    if (_match) _match->Frame().ShowMessage(textKey);
  }

 private:
  // Doesn't own the match: the match owns its handler, which is given this object, and an owning
  // pointer back would close a circle. It can therefore become null, which each method checks.
  const core::Ref<PlayedMatch> _match;
};

// The members are built in the order of the header, and it matters: the services read the options,
// and the frame needs the services.
PlayedMatch::PlayedMatch(PlayedMatchOptions options)
    : _options(std::move(options)),
      _services(MatchServices(_options.Art, _options.Analytics)),
      _frame(core::Make<ui::MatchFrame>(_services)) {
  // An unknown tour throws here, before any mode has started. The destructor doesn't run then.
  if (!MatchContent().Tours->TourExists(_options.TourId))
    throw core::Argument("there is no " + _options.TourId);
  _frame->PresentLoading(_options.FindMatch ? ui::MatchFrame::Search : ui::MatchFrame::Build);
  // The first option that is set wins and the rest of the chain is skipped: with both Practice and
  // Lesson set, the player gets practice. Without any of them it is a plain match against a bot.
  if (_options.FindMatch)
    PlayOnline().Forget();
  else if (_options.Practice)
    PlayPractice();
  else if (_options.Drills)
    PlayDrills();
  else if (_options.Barrels)
    PlayBarrels();
  else if (_options.FreeKick)
    PlayFreeKick();
  else if (_options.Bullseye)
    PlayBullseye();
  else if (_options.FirstLesson)
    PlayFirstLesson();
  else if (_options.Staged)
    PlayStaged();
  else if (_options.Lesson != MatchLesson::None)
    PlayGuided();
  else
    PlayLocally();
  // Modes with their own object have a match by now. For the others this may be too early, so Show
  // calls it again; an automatic player that exists already isn't replaced.
  StartAutoPlayers();
}

// Starts the automatic players, once there is a match.
void PlayedMatch::StartAutoPlayers() {
  if (!_options.PlaysItself || _autoPlayer || !Match()) return;
  _autoPlayer = std::make_unique<AutoPlayer>(*Match());
  // These three modes also want something done besides playing. Only the first lesson names a
  // place to tap; in the other two the function returns nullopt.
  if (_drills || _freeKick || _lesson)
    _autoPupil =
        std::make_unique<AutoPupil>([this] { return _lesson ? _lesson->PlaceToTap() : std::nullopt; });
}

// Returns how many matches the player has had before, because beginners are helped. Always 0 for matches that
// must be repeatable.
int32_t PlayedMatch::CountMatch() const {
  constexpr std::string_view played = "PlayedLocalMatches";
  // Leaves before the stored number is touched, so repeatable matches, automatic players and
  // lessons neither see nor change it.
  if (_options.Seed || _options.PlaysItself || _options.Lesson != MatchLesson::None) return 0;
  // Returns the number from before this match: with 4 stored, it returns 4 and stores 5. Each call
  // counts as a match.
  const int32_t count = core::Preferences::GetInt(played);
  core::Preferences::SetInt(played, count + 1);
  core::Preferences::Save();
  return count;
}

// Const, but not without effect: CountMatch raises the stored number. A mode must therefore call
// this once per match and pass the result on.
match::PlayerGameplayProfile PlayedMatch::Player() const {
  match::PlayerGameplayProfile player;
  player.PlayerId = "local";
  player.Name = _options.PlayerName;
  player.NumberOfMatches = CountMatch();
  player.EquippedItems = StarterString();
  player.AttributesWrapper =
      WithSkills(MatchContent().Server.Gameplay->Presets.Get("average"), kPlayersCharacter);
  return player;
}

// If the options name a type of move, the character is ignored and both players get the first move
// of that type. Otherwise it is the first move that belongs to the character. Without a match the
// result is an empty move.
match::ServerSignatureMove PlayedMatch::MoveOf(std::string_view character) const {
  constexpr int32_t level = 2;
  for (const auto& [id, move] :
       MatchContent().Server.Configs->SignatureMovesConfig->SignatureMoveCollection())
    if (_options.Move ? move.Type == *_options.Move : move.CharacterItemId == character) return {id, level};
  return {};
}

void PlayedMatch::PlayGuided() {
  using Configuration = match::OnboardLocalServerMatchConfiguration;
  match::LocalMatchOptions local;
  local.Seed = _options.Seed;
  local.Player = Player();
  const bool isScoring = _options.Lesson == MatchLesson::Scoring;
  // FirstOpponent is what remains for the last case, since the constructor doesn't come here with
  // None.
  auto config = isScoring ? Configuration::GetFakeMatchConfig()
                : _options.Lesson == MatchLesson::Coach
                    ? Configuration::GetShortMatchConfig()
                    : Configuration::GetFullMatchConfig(local.Player.PlayerId);
  if (isScoring) config.ExtraFreezeTime = 3;
  local.Opponent.Name = ui::Localizer::Localize(config.BotName()).Text;
  _local = isScoring ? match::CreateScoreTutorialMatch(MatchContent(), std::move(local), config)
                     : match::CreateOnboardLocalMatch(MatchContent(), std::move(local), config);
  // The configuration is captured by value, because the server may be ready only after this method
  // has returned.
  _local->Connect([this, config, isScoring](const match::MatchData& data) {
    Show(match::OnboardClientSettings(*_local, data, config));
    // Needs the contexts of the match that Show has just built, so the two can't change places.
    match::SetupOnboardLocalClientMatch(_shown.Match->Contexts(), *_local, config);
    if (isScoring) return;  // a scoring match starts its first rally by itself
    // The first rally waits for the end of the introduction. The local match can be gone by then,
    // so the callback holds it without owning it and checks.
    _frame->Introduce(_shown, [local = core::Ref<match::LocalMatch>(_local.get())] {
      if (local) match::StartFirstRally(*local);
    });
  });
}

void PlayedMatch::PlayPractice() {
  match::PlayerGameplayProfile player = Player();
  // Replaces the starter string and the average attributes from Player(). The attributes are
  // computed from the same cards that are equipped, so both must change together.
  player.EquippedItems = *_options.Practice;
  player.AttributesWrapper =
      metagame::PhysicsAggregator(*MatchContent().Items).Aggregate(player.EquippedItems);
  _practice = core::Make<ui::Practice>(_services, _frame, ui::PracticeType::TimeTrial, std::move(player),
                                       [this] { Left(); });
}

void PlayedMatch::PlayDrills() {
  _drills = core::Make<ui::Drills>(_services, _frame, Player(), [this] {
    // Set before the event is raised, so that a listener who asks HasEnded() gets true.
    _hasLearned = true;
    PlayAgain();
  });
}

void PlayedMatch::PlayBarrels() {
  match::PlayerGameplayProfile player = Player();
  player.Boosters = EnergyDrinks();
  _barrels = core::Make<ui::PopABarrelMatch>(_services, _frame, *_options.Barrels, std::move(player), 0,
                                             nullptr, [this](const auto&) { Left(); });
}

void PlayedMatch::PlayFreeKick() {
  const auto finish = [this](const auto& state, const auto& hud) {
    // Also the sign that the match has ended: HasEnded() looks whether this text is empty. A score
    // of 0 becomes "0", which isn't empty and so counts as an end.
    _freeKickScore = std::to_string(state->Score);
    hud->ShowEndGamePopup(state->Score, state->MaxScore, [this] { Left(); });
  };
  _freeKick = core::Make<ui::FreeKickMatch>(
      _services, _frame, *_options.FreeKick, Player(),
      ui::FreeKickMatch::Callbacks{.Finish = finish, .Learned = [this] { _hasLearned = true; }});
}

void PlayedMatch::PlayBullseye() {
  _bullseye = core::Make<LocalBullseye>(_services, _frame, Player(), _options.Bullseye);
  // Passes the wish for another round on to those who listen to this match.
  _bullseye->PlayAgain.Add<&PlayedMatch::PlayAgain>(this);
}

void PlayedMatch::PlayFirstLesson() {
  // Single chapters leave no trace here; just the end of the whole lesson sets the flag that
  // HasEnded() reads.
  modes::CourtLesson lesson{.Chapters = *_options.FirstLesson,
                            .Learned = [](modes::CourtChapter) {},
                            .Finished = [this] { _hasLearned = true; }};
  _lesson = core::Make<ui::FirstLesson>(_services, _frame, Player(), std::move(lesson));
}

// A match that nobody plays. The key C restarts it.
void PlayedMatch::PlayStaged() {
  // The seed and, further down, the bot's level are constants here, not the ones from the options.
  match::MatchData data{.Seed = 1, .TourId = _options.TourId};
  data.P1 = Player();
  data.P1.EquippedItems = _options.Staged->Lineup;
  data.P1.AttributesWrapper =
      metagame::PhysicsAggregator(*MatchContent().Items).Aggregate(data.P1.EquippedItems);
  data.P2 = match::CreateLocalOpponent(MatchContent(), "easy");
  data.P2.PlayerId = match::PlayerGameplayProfile::BotId;
  data.P2.EquippedItems = StarterString();
  data.P1.Id = 1;
  data.P2.Id = 2;
  data.P1.Team = match::Team::A;
  data.P2.Team = match::Team::B;
  // The match settings, the overrider and Stage share this one script. It is still empty when the
  // match is made; Stage writes to it later.
  _script = std::make_shared<match::Replay>();
  _local = core::Make<match::LocalMatch>(
      MatchContent().Server,
      match::SandboxMatchSettings(std::move(data), _script,
                                  MatchContent().Tours->GetTerrainTypeByTourId(_options.TourId)),
      nullptr);
  _local->Connect([this](const match::MatchData& match) {
    Show(_local->ClientSettings(match));
    _local->Server()->SendStartGame();  // other matches do this at the first rally
    // Must exist before the first call of Stage, which uses it without a check. It works on the
    // server's contexts, not on the client's.
    _overrider = std::make_unique<match::StateOverrider>(_local->Server()->Contexts(), _script);
    Stage();
    // The handler uses the overrider and the local match. The connection is declared after both in
    // the class, so it is destroyed before them.
    _keys = core::Frame::Add(core::Phase::Dispatch, "staged match", [this] {
      if (input::Input::IsDown(input::Key::C)) Stage();
    });
  });
}

// Runs once at the start and again for each press of the key, so it clears what was forced before.
// Then it takes the server's state, adds the inputs, writes the result to the script and has it
// broadcast, in this order.
void PlayedMatch::Stage() {
  _overrider->ClearState();
  match::Contexts& server = _local->Server()->Contexts();
  match::ScriptedState state = match::ScriptedState::Of(server);
  // The shorter list sets the limit: with two players and inputs for one, the second player keeps
  // the inputs that were read from the server, and surplus inputs are ignored.
  for (size_t i = 0; i < std::min(state.players.size(), _options.Staged->Inputs.size()); ++i)
    state.players[i].inputs = _options.Staged->Inputs[i];
  state.Stage(server, *_script);
  _overrider->ForceBroadcast();
}

void PlayedMatch::PlayLocally() {
  match::LocalMatchOptions local;
  local.Seed = _options.Seed;
  local.TourId = _options.TourId;
  // CreateLocalOpponent below reads this level, so the default has to be filled in first.
  local.BotLevel = _options.BotLevel.empty() ? "easy" : _options.BotLevel;
  local.Player = Player();
  local.Player.Boosters = EnergyDrinks();
  local.Player.SignatureMove = MoveOf(kPlayersCharacter);
  local.ForfeitAllowed = true;
  local.IsBoss = _options.IsBoss;
  local.Giant = _options.Giant;
  // Sets the whole opponent, so it has to come before the lines that change his skills, move, name
  // and string.
  local.Opponent = match::CreateLocalOpponent(MatchContent(), local.BotLevel);
  local.Opponent.AttributesWrapper =
      WithSkills(std::move(local.Opponent.AttributesWrapper), kOpponentsCharacter);
  local.Opponent.SignatureMove = MoveOf(kOpponentsCharacter);
  local.Opponent.Name = "Tarek";
  local.Opponent.EquippedItems = StarterString();
  _local = match::CreateLocalMatch(MatchContent(), std::move(local));
  // A separate step after the assignment, because the callback reads _local.
  _local->Connect([this](const match::MatchData& data) { Show(_local->ClientSettings(data)); });
}

core::Task<> PlayedMatch::PlayOnline() {
  const core::Task<match::ClientMatch::Settings> found = _options.FindMatch(*_frame);
  // Waits for the end without looking at the outcome. Get() then returns the settings or throws,
  // inside the try block, so that a cancelled search and a failed one can be treated differently.
  co_await found.Ended();
  try {
    match::ClientMatch::Settings settings = found.Get();
    // Kept here because the settings are moved away into Show.
    const auto client = settings.Client;
    // Has to be connected before Show, so that it doesn't miss an arena that is loaded while the
    // match is built.
    const core::Connection arena = _services->MatchArt->Arenas.Loaded.Add([] {
      presentation::ArenaVideoPlayerController::Choose(
          MatchContent().Server.Gameplay->Configuration->RemoteConfiguration().ArenaVideoSettings);
    });
    Show(std::move(settings));
    // Sent only after Show, when the match and its handler are in place for what the server does
    // next.
    client->SendReadyForMatch();
    _frame->DismissLoading(ui::MatchFrame::Search);
  } catch (const core::Cancelled&) {
    Left();  // the player has cancelled the search
  } catch (const core::Error& error) {
    logging::Error("There is no match: {reason}", {error.what()});
    // The message can stay longer than the match, so its callback checks whether there is still
    // something to leave.
    const core::Ref<PlayedMatch> self(this);
    _frame->ShowMessage("match_not_found", [self] {
      if (self) self->Left();
    });
  }
}

// Where local, guided, staged and online matches meet. The shown match comes first, since the
// result screen, the handler and the frame are made from it. The settings are used up by this.
void PlayedMatch::Show(match::ClientMatch::Settings settings) {
  _shown = ui::ShownMatch::Build(std::move(settings), _services);
  if (_services->Analytics) {
    const match::MatchData& data = _shown.Match->Match();
    _services->Analytics->StartMatchEvent(MatchContent().Tours->GetTourById(data.TourId).TourNumber,
                                          data.MatchId, _shown.Match->LocalPlayer(),
                                          _shown.Match->Opponent());
  }
  // The earliest moment at which Match() isn't null for these modes.
  StartAutoPlayers();
  _result = core::Make<ui::ResultScreen>(_shown, _options.Sounds);
  _result->PlayAgain.Add<&PlayedMatch::PlayAgain>(this);
  // The reports of the shown match serve two roles, rewards and analytics. The result screen
  // doubles as the end of the match.
  const match::MatchHandler::Dependencies around{.Screen = _frame,
                                                 .EndMatch = _result,
                                                 .Navigation = std::make_shared<Navigation>(this),
                                                 .Rewards = _shown.Reports,
                                                 .Analytics = _shown.Reports};
  // Just the lesson decides here: staged and online matches without one get the same handler as a
  // local match.
  if (_options.Lesson == MatchLesson::None)
    _handler = core::Make<match::MatchHandler>(_shown.Match, around);
  else
    _handler = core::Make<match::OnboardMatchHandler>(_shown.Match, around);
  _frame->Show(_shown, _handler, _result);
}

PlayedMatch::~PlayedMatch() {
  // The automatic players go first, because they refer to the match and, through the pupil's
  // function, to this object. The handler follows, while the frame it uses as its screen is still
  // open.
  _autoPlayer.reset();
  _autoPupil.reset();
  // Null for modes with their own object, and if no match was ever shown.
  if (_handler) _handler->Destroy();
  _frame->Close();
}

// At most one of these objects exists, since the constructor starts a single mode. Otherwise the
// answer comes from the shown match, which is null until Show has run.
const match::ClientMatch* PlayedMatch::Match() const {
  if (_practice) return &_practice->Match();
  if (_drills) return &_drills->Match();
  if (_barrels) return &_barrels->Match();
  if (_freeKick) return &_freeKick->Match();
  if (_bullseye) return &_bullseye->Match();
  if (_lesson) return &_lesson->Match();
  return _shown.Match.get();
}

match::Contexts* PlayedMatch::Contexts() const { return Match() ? &Match()->Contexts() : nullptr; }

// The modes show their end in different ways: by a state in the contexts, by a result, or by a
// flag or text that a callback has set. Where a mode object exists there is also a match, so those
// branches use Contexts() without a check.
bool PlayedMatch::HasEnded() const {
  using S = match::GameStateMatcher;
  if (_practice) return !Contexts()->gameState.GetGroup(S::PracticeEnded).IsEmpty();
  // The match is over once the end-game component holds a callback; the component itself is there
  // before.
  if (_barrels)
    return !Contexts()
                ->gameState.GetGroup(S::PopABarrelEndGame)
                .Single()
                .popABarrelEndGame()
                .EndMatchCallback;
  if (_freeKick) return _hasLearned || !_freeKickScore.empty();
  if (_bullseye) return _bullseye->Result().has_value();
  return _lesson || _drills ? _hasLearned : _frame->HasEnded();
}
// The result screen is made in Show, so modes with their own object give false here.
bool PlayedMatch::IsWon() const { return _result && _result->IsWon(); }

std::string PlayedMatch::Score() const {
  if (_practice) {
    const auto scores = Contexts()->game.GetGroup(match::GameMatcher::PracticeScore);
    // Before the first score there is no such component, and Single() needs one.
    return scores.IsEmpty() ? "" : std::to_string(scores.Single().practiceScore().Score);
  }
  if (_barrels) {
    const auto& match = Contexts()->gameState.GetGroup(match::GameStateMatcher::PopABarrelGameState).Single();
    // Barrels have no plain score here: this is the experience that the state works out for the
    // match.
    return std::to_string(match.popABarrelGameState().State->CalculateMatchXp());
  }
  if (_freeKick) return _freeKickScore;
  if (_bullseye) {
    const auto& match = Contexts()->gameState.GetGroup(match::GameStateMatcher::BullseyeScore).Single();
    return std::to_string(match.bullseyeScore().Score);
  }
  // Until Show has run there is nothing to count, and the text is empty.
  if (!_shown.Match) return {};
  using S = match::GameStateMatcher;
  const auto& score = _shown.Match->Contexts().gameState.GetGroup(S::Score).Single().score();
  return std::to_string(score.ScoreTeamA) + " : " + std::to_string(score.ScoreTeamB);
}

}  // namespace app
