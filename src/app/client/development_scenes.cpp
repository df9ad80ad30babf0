#include "app/client/development_scenes.h"

#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/client_root.h"
#include "app/client/developer_tools.h"
#include "app/client/online_delegate.h"
#include "app/client/sample_ground.h"
#include "app/client/screens_scene.h"
#include "app/studies/arena_benchmark.h"
#include "app/studies/effects_scene.h"
#include "app/studies/study_stage.h"
#include "backend/events/free_kick.h"
#include "backend/events/pop_a_barrel.h"
#include "configuration/runtime_configuration.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/application.h"
#include "engine/core/error.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/input/window_events.h"
#include "engine/render/screen.h"
#include "match/assembly/local/local_match.h"
#include "metagame/events/boss_mode.h"
#include "metagame/model/items/item_config_collection.h"
#include "session/remote_settings.h"
#include "ui/screens/bossmode/boss_match.h"
#include "ui/screens/freekick/free_kick_match.h"

namespace app {

struct PracticeDeck {
  int32_t deckLevel = 0;
  std::vector<std::string> deck;  // ids of cards
};

}  // namespace app

FIELDS(app::PracticeDeck, {"deckLevel", &R::deckLevel}, {"deck", &R::deck})

namespace app {

namespace {

struct Scene {
  std::string_view Name;
  void (*Play)(const json::Value& fields, MatchWindowOptions options);
};

void Play(const MatchWindowOptions& options) {
  options.Frames.empty() ? PlayInWindow(options) : SaveFrames(options);
}

// The player's program and a match server in one process.
void PlayOnlineScene(const json::Value& fields, MatchWindowOptions options) {
  OnlineDelegate root(OnlineScene::Read(fields));
  const core::Connection connections = ShowConnections(root);
  options.Match.TourId = root.TourId();
  options.Match.FindMatch = [&root](ui::MatchFrame& frame) { return root.FindMatch(frame); };
  Play(options);
}

std::vector<match::PlayerItem> ReadDeck(const json::Value& fields) {
  const auto deck = json::Read<PracticeDeck>(fields, json::Strict, "the scene's deck");
  std::vector<match::PlayerItem> items;
  for (const std::string& id : deck.deck) {
    const metagame::ItemConfig& card = MatchContent().Items->GetItemConfig(id);
    items.push_back({id, card.IsString() ? 0 : deck.deckLevel, card.MetagameInfo.Type});
  }
  return items;
}

// A minute alone with the ball machine.
void PlayPracticeScene(const json::Value& fields, MatchWindowOptions options) {
  options.Match.Practice = ReadDeck(fields);
  Play(options);
}

// Drills with the coach and the ball machine, or the match that comes after them.
void PlayDrillsScene(const json::Value& fields, MatchWindowOptions options) {
  options.Match.Drills = !json::Read<bool>(fields.At("scoring"));
  if (!options.Match.Drills) options.Match.Lesson = MatchLesson::Scoring;
  Play(options);
}

// A match against barrels with the operators' rules. If the scene has extra rounds, it is the additional
// match that players buy with a golden clock.
void PlayPopABarrelScene(const json::Value& fields, MatchWindowOptions options) {
  const json::Value rules =
      json::ParseFile(core::Folders::Content() / "metagame/minigames.json").At("pop_a_barrel");
  const auto rounds = json::Read<int32_t>(fields.At("extraRounds"));
  json::Value match = rounds > 0 ? backend::GoldenClockMatch(rules, backend::GoldenClockOf(rules, rounds))
                                 : backend::PopABarrelMatch(rules);
  match.Set("metadata", json::Object({{"currentStamina", -1}}));
  options.Match.Barrels = match::PopABarrelMatchData::Read(match);
  Play(options);
}

// A free-kick match, or the lesson before it.
void PlayFreeKickScene(const json::Value& fields, MatchWindowOptions options) {
  if (json::Read<bool>(fields.At("lesson"))) {
    options.Match.FreeKick = ui::FreeKickMatch::TutorialRecord("", false);
  } else {
    const json::Value rules =
        json::ParseFile(core::Folders::Content() / "metagame/minigames.json").At("free_kick");
    options.Match.FreeKick =
        json::Read<metagame::FreeKickMatchData>(backend::FreeKickMatch(rules, ""), json::Lenient);
  }
  Play(options);
}

// A game at the moving target, on a match server in the same process.
void PlayBullseyeScene(const json::Value&, MatchWindowOptions options) {
  LocalServer server;
  const core::Connection connections = ShowConnections(server);
  options.Match.Bullseye = &server;
  Play(options);
}

// A stage of the boss event. If the boss is a giant, optionally with the explanations of the first match.
void PlayBossModeScene(const json::Value& fields, MatchWindowOptions options) {
  const json::Value event =
      json::ParseFile(core::Folders::Content() / "metagame/event_calendar.json").At("boss_mode");
  for (const json::Value& entry : event.At("metadata").At("stages").Items()) {
    const auto stage = json::Read<metagame::BossModeStage>(entry, json::Lenient, "stage");
    if (json::Value(stage.Stage) != fields.At("stage")) continue;
    options.Match.IsBoss = true;
    if (stage.Giant && json::Read<bool>(fields.At("giants")))
      options.Match.Giant = ui::GiantOf(*stage.Giant, true);
    options.Match.BotLevel = stage.BotSkillType;
  }
  Play(options);
}

// The first lesson of new players, with the chapters that the scene lists.
void PlayFirstLessonScene(const json::Value& fields, MatchWindowOptions options) {
  options.Match.FirstLesson = json::Read<std::vector<modes::CourtChapter>>(fields.At("chapters"));
  Play(options);
}

// A situation that can be repeated as often as needed. The scene lists what both players do in each tick; the
// animations that play are shown.
void PlayScriptedScene(const json::Value& fields, MatchWindowOptions options) {
  options.Match.TourId = fields.At("tourId").Text();
  options.Match.Staged = {ReadDeck(fields), json::Read<std::vector<std::vector<ecs::EntityBlueprint>>>(
                                                fields.At("inputs"), json::Strict, "inputs")};
  configuration::DebugRuntimeConfiguration& settings = session::EnableDeveloperSettings();
  const bool isUsual = settings.ShowAnimationTracker();  // restored below, because it is saved
  settings.SetShowAnimationTracker(true);
  Play(options);
  settings.SetShowAnimationTracker(isUsual);
}

// A match that plays itself, with effects on the picture.
void PlayEffectsScene(const json::Value& fields, MatchWindowOptions options) {
  options.Match.TourId = fields.At("tourId").Text();
  options.Match.PlaysItself = true;
  const core::Connection effects = ShowEffects("EffectsScene");
  Play(options);
}

// Measures how smoothly arenas or a recorded match are drawn.
void PlayBenchmarkScene(const json::Value& fields, MatchWindowOptions options) {
  options.Replay = fields.At("replay").Text();
  if (!options.Replay.empty()) {
    options.QuitsAfterReplay = true;
    Play(options);
    return LogMeasured();
  }
  const ClientRoot root(options, false);
  const auto benchmark = core::Make<RudaraBenchmarkController>(core::Application::Quit, root.Bundles()->Art(),
                                                               MatchContent().Tours);
  benchmark->BenchmarkArena(fields.At("tourId").Text());
  while (!core::Application::IsQuitting()) core::Frame::Run();
}

// Runs until the window is closed, or saves pictures called `name`.
void Watch(std::string_view name, const MatchWindowOptions& options) {
  if (options.Frames.empty()) {
    while (!core::Application::IsQuitting()) core::Frame::Run();
    return;
  }
  std::filesystem::create_directories(options.Frames);
  core::Frame::Step(options.FirstFrame);
  for (double time = 0; time <= options.Seconds; time += options.EverySeconds) {
    const double step = 1.0 / options.FrameRate;
    core::Frame::Step(step, std::max(1, int(options.EverySeconds / step)));
    render::Screen::SavePng(options.Frames /
                            (std::string(name) + std::to_string(std::lround(time * 1000)) + ".png"));
  }
}

// Screens that follow each other, or a single one again and again.
void PlayScreensScene(const json::Value& fields, MatchWindowOptions options) {
  const SamplePlayersData data;
  const bool isWindow = options.Frames.empty();
  const render::Device device(
      {.title = "Rudara", .width = options.Width, .height = options.Height, .onScreen = isWindow});
  PrepareScreens(options.Width, options.Height);
  std::vector<core::Connection> window;
  if (isWindow) {
    window.push_back(input::ListenToWindow());
    window.push_back(render::Screen::Start());
    audio::SoundEngine::Get().OpenOutput();
  }
  const auto scene = core::Make<ScreensScene>(fields);
  Watch("Screen", options);
}

constexpr Scene kScenes[] = {{"EffectsScene", PlayEffectsScene},
                             {"BenchmarkScene", PlayBenchmarkScene},
                             {"OnlineScene", PlayOnlineScene},
                             {"PracticeScene", PlayPracticeScene},
                             {"PopABarrelScene", PlayPopABarrelScene},
                             {"FreeKickScene", PlayFreeKickScene},
                             {"FirstLessonScene", PlayFirstLessonScene},
                             {"BossModeScene", PlayBossModeScene},
                             {"ScriptedScene", PlayScriptedScene},
                             {"BullseyeScene", PlayBullseyeScene},
                             {"LeagueChangeScene", PlayScreensScene},
                             {"MatchmakingCinematicScene", PlayScreensScene},
                             {"DrillsScene", PlayDrillsScene}};

bool IsStudy(const std::string& name) {
  return std::ranges::count(Study::All(), name, &Study::Kind::Name) > 0;
}

void PlayStudy(const std::string& name, const MatchWindowOptions& options) {
  const auto& content = MatchContent().Server.Gameplay;
  if (options.Frames.empty()) {
    const ClientRoot root(options, false);
    const StudyStage stage(name, content, root.Bundles()->Art());
    return Watch(name, options);
  }
  const render::Device device({.title = "Rudara"});
  PrepareScreens(options.Width, options.Height);
  const StudyStage stage(name, content, ClientBundles::BuiltInArt());
  Watch(name, options);
}

}  // namespace

void PlayScene(const std::string& name, const MatchWindowOptions& options) {
  if (IsStudy(name)) return PlayStudy(name, options);
  const auto* const scene = std::ranges::find(kScenes, name, &Scene::Name);
  if (scene == std::end(kScenes)) {
    std::string names;
    for (const Scene& known : kScenes) names += " " + std::string(known.Name);
    for (const Study::Kind& known : Study::All()) names += " " + std::string(known.Name);
    throw core::Argument("there is no scene " + name + ", only" + names);
  }
  scene->Play(json::ParseFile(core::Folders::Content() / "scenes" / (name + ".json")), options);
}

}  // namespace app
