#include <iostream>

#include "app/client/client_bundles.h"
#include "app/client/development_scenes.h"
#include "app/client/match_window.h"
#include "app/client/online_game.h"
#include "app/client/online_services.h"
#include "app/client/shots.h"
#include "app/client_start_up.h"
#include "app/headless/bot_match.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/device/links.h"
#include "foundation/client/lumetta/streamers.h"
#include "presentation/devtools/debug_hud_view.h"
#include "presentation/devtools/visual_debug_system.h"
#include "session/remote_settings.h"

namespace {

constexpr const char* kHelp = R"(Usage: ./play [options] [link]
       ./play shot NAME [--lang ar] [--size 1080x2400] [--player new_player] [--seconds 0.3]

Without options you play a match against a bot: swipe to strike the ball, tap to run. A link to a replay, as
players share them, shows that one.

  --online            the whole game, with your account, against whoever else is looking for a match. Starts the
                      services on this machine if nobody runs them
  --notification ID   with --online: as if you had tapped this notification. notifications.json in the data folder
                      has them
  --tutorial          your first match, with a coach. The second one is guided, too
  --first-opponent    the second one at once
  --bots              watch two bots
  --replay FILE       watch a recorded match: a file, the address of one, or the match's id
  --second            with --replay: from its second player's side
  --level NAME        how good the bot is: supereasy, light, easy, steady, fair, solid, medium, strong or hard
  --tour NAME         which court: Tour1 (hard), Tour2 (clay), Tour3 (grass) or Tour4 (hard)
  --move NAME         for developers: both players' signature move, as CantKeepUp
  --seed N            the same seed gives the same match
  --frames DIR        no window: pictures of the match go there as PNG, with its sound
  --from S --for S --every S   with --frames: which ones, in seconds
  --rate N            with --frames: how many frames a second the game shows, as a slow phone does; usually 60
  --scene NAME        for developers: a part of the game without a back end, as content/scenes/NAME.json says
  --headless          no pictures at all: two bots, told as text
  --points N          with --headless: points to win
  --opponent NAME     with --headless: the second bot's level
  --json              with --headless: one line an event, for tools
  --debug LIST        for developers: numbers and shapes over the match. Any of AdjustedScore,RemoteConfigText,
                      SwipeText,SignatureMove,CharacterSkill,BossStats, or All of these; Reach, PowerDump,
                      Heatmap, Walk, Animation, which --scene remembers. Positions: where everything stands.
                      Performance: how smoothly it runs. Readings: the same for each frame, into
                      lumetta_readings.bin in the data folder
  --help

"shot" writes a picture of a screen and says where. "court" is the match; the name of a folder means all its
screens, "all" every one. "gold_bag" draws that bag alone, on clear ground.

The data folder is "data" beside the game's content, or $RUDARA_DATA.
)";

struct Options {
  app::MatchWindowOptions Window;
  app::BotMatchOptions Bots;
  std::string Scene, Debug;
  bool Online = false, Headless = false, Help = false;
};

void ShowForDevelopers(const std::string& list) {
  configuration::DebugRuntimeConfiguration& settings = session::EnableDeveloperSettings();
  const std::pair<std::string_view, void (configuration::DebugRuntimeConfiguration::*)(bool)> shapes[] = {
      {"Reach", &configuration::DebugRuntimeConfiguration::SetReachGizmos},
      {"PowerDump", &configuration::DebugRuntimeConfiguration::SetShowPowerDumpDebug},
      {"Heatmap", &configuration::DebugRuntimeConfiguration::SetShowScoreHeatmapDebug},
      {"Walk", &configuration::DebugRuntimeConfiguration::SetShowAutomaticWalkDebug},
      {"Animation", &configuration::DebugRuntimeConfiguration::SetShowAnimationTracker}};
  for (const auto& [name, show] : shapes) (settings.*show)(false);
  for (const std::string_view name : core::Split(list, ',')) {
    const auto section = core::ParseIgnoringCase<devtools::EnabledTextFlags>(name);
    const auto* const shape = std::ranges::find_if(
        shapes, [&](const auto& one) { return core::EqualsIgnoringCase(name, one.first); });
    if (section)
      devtools::DebugHUDView::EnabledText |= *section;
    else if (shape != std::end(shapes))
      (settings.*shape->second)(true);
    else if (core::EqualsIgnoringCase(name, "Positions"))
      devtools::VisualDebugSystem::IsShown = true;
    else if (core::EqualsIgnoringCase(name, "Performance"))
      foundation::Lumetta::Get().Stream(std::make_shared<foundation::LumettaDebugStreamer>());
    else if (core::EqualsIgnoringCase(name, "Readings"))
      foundation::Lumetta::Get().Stream(std::make_shared<foundation::LumettaProfilingStreamer>(
          core::Folders::Data() / "lumetta_readings.bin"));
    else
      throw core::Argument("--debug doesn't know \"" + std::string(name) + "\", see ./play --help");
  }
}

// Returns the level's name as bots.json spells it, whatever case the player typed.
std::string FindLevel(const std::string& option, const std::string& name) {
  const json::Value bots = json::ParseFile(core::Folders::Content() / "metagame/bots.json");
  std::vector<std::string> levels;
  for (const json::Member& level : bots.At("botsPerSkill").Members()) levels.push_back(level.key);
  const auto found = std::ranges::find_if(
      levels, [&](const std::string& level) { return core::EqualsIgnoringCase(level, name); });
  if (found == levels.end())
    throw core::Argument(option + " needs one of " + core::Join(levels, ", ") + ", not \"" + name + "\"");
  return *found;
}

Options Parse(std::span<char* const> arguments) {
  Options options;
  auto next = arguments.begin();
  while (next != arguments.end()) {
    const std::string option = *next++;
    const auto value = [&]() -> std::string {
      if (next == arguments.end()) throw core::Argument(option + " needs a value");
      return *next++;
    };
    const auto number = [&]<class T>(T least) {
      const std::string text = value();
      const auto parsed = core::ParseNumber<T>(text);
      if (!parsed || *parsed < least)
        throw core::Argument(option + " needs a number from " + std::to_string(least) + ", not \"" + text +
                             "\"");
      return *parsed;
    };
    if (option == "--help" || option == "-h") {
      options.Help = true;
    } else if (option == "--seed") {
      options.Window.Match.Seed = options.Bots.Seed = number(INT32_MIN);
    } else if (option == "--points") {
      options.Bots.Points = number(1);
    } else if (option == "--level") {
      options.Window.Match.BotLevel = options.Bots.Level = FindLevel(option, value());
    } else if (option == "--tour") {
      options.Window.Match.TourId = value();
    } else if (option == "--move") {
      const std::string name = value();
      options.Window.Match.Move = core::ParseIgnoringCase<match::SignatureMoveType>(name);
      if (!options.Window.Match.Move) throw core::Argument("there is no signature move " + name);
    } else if (option == "--opponent") {
      options.Bots.OpponentLevel = FindLevel(option, value());
    } else if (option == "--json") {
      options.Bots.Json = true;
    } else if (option == "--headless") {
      options.Headless = true;
    } else if (option == "--online") {
      options.Online = true;
    } else if (option == "--notification") {
      options.Window.Notification = number(1);
    } else if (option == "--scene") {
      options.Scene = value();
    } else if (option == "--tutorial") {
      options.Window.Match.Lesson = app::MatchLesson::Coach;
    } else if (option == "--first-opponent") {
      options.Window.Match.Lesson = app::MatchLesson::FirstOpponent;
    } else if (option == "--bots") {
      options.Window.Match.PlaysItself = true;
    } else if (option.find("://") != std::string::npos) {
      options.Window.Link = option;
    } else if (option == "--replay") {
      options.Window.Replay = value();
    } else if (option == "--second") {
      options.Window.FromSecondSide = true;
    } else if (option == "--frames") {
      options.Window.Frames = value();
    } else if (option == "--from") {
      options.Window.FirstFrame = number(0.0);
    } else if (option == "--for") {
      options.Window.Seconds = number(0.0);
    } else if (option == "--every") {
      options.Window.EverySeconds = number(0.0);
    } else if (option == "--rate") {
      options.Window.FrameRate = number(1);
    } else if (option == "--debug") {
      options.Debug = value();
    } else {
      throw core::Argument("unknown option " + option + ", see ./play --help");
    }
  }
  return options;
}

int Shoot(std::span<char* const> arguments) {
  app::ShotOptions options;
  if (arguments.size() % 2 == 0) throw core::Argument("shot needs a name, and each option a value");
  options.Name = arguments[0];
  for (size_t i = 1; i < arguments.size(); i += 2) {
    const std::string option = arguments[i], value = arguments[i + 1];
    if (option == "--lang") {
      options.Language = value;
    } else if (option == "--size") {
      const size_t by = value.find('x');
      const auto width = core::ParseNumber<int>(value.substr(0, by));
      const auto height = core::ParseNumber<int>(by == std::string::npos ? "" : value.substr(by + 1));
      constexpr int most = 8192;
      if (!width || !height || std::min(*width, *height) < 1 || std::max(*width, *height) > most)
        throw core::Argument("--size needs something like 1080x2400, not \"" + value + "\"");
      options.Width = *width;
      options.Height = *height;
    } else if (option == "--player") {
      options.Player = value;
    } else if (option == "--seconds") {
      options.Seconds = core::ParseNumber<float>(value);
      if (!options.Seconds) throw core::Argument("--seconds needs a number, not \"" + value + "\"");
    } else {
      throw core::Argument("unknown option " + option + ", see ./play --help");
    }
  }
  for (const auto& file : app::TakeShots(options)) std::cout << file.string() << '\n';
  return 0;
}

int PlayHeadless(const app::BotMatchOptions& options) {
  return app::PlayBotMatch(options, &std::cout).Winner ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) try {
  const std::span<char* const> arguments(argv + 1, argv + argc);
  if (!arguments.empty() && std::string_view(arguments[0]) == "shot") return Shoot(arguments.subspan(1));
  Options options = Parse(arguments);
  if (options.Help) {
    std::cout << kHelp;
    return 0;
  }
  if (options.Headless && options.Online)
    throw core::Argument("--headless plays two bots on this machine: leave out --online");
  if (options.Window.Notification && !options.Online)
    throw core::Argument("--notification opens the whole game: add --online");
  const std::string &link = options.Window.Link, &replay = options.Window.Replay;
  if (!replay.empty() && options.Online)
    throw core::Argument("--replay shows a match without the whole game: leave out --online");
  if (!link.empty() && !options.Window.Frames.empty() && !options.Online)
    throw core::Argument("--frames can't follow a link: use --replay with the match's id");
  if (options.Headless) return PlayHeadless(options.Bots);
  if (!link.empty() && options.Window.Frames.empty() && device::Links::Send(core::Folders::Data(), link)) {
    std::cout << "Your running game follows the link.\n";
    return 0;
  }
  std::optional<core::FileLock> games;
  if (options.Online || !link.empty() || app::IsOnlineReplay(replay)) games.emplace(app::ClaimDataFolder());
  app::StartClientTools();
  if (!options.Debug.empty())
    ShowForDevelopers(options.Debug);
  else if (!options.Scene.empty())
    session::EnableDeveloperSettings();
  if (!options.Scene.empty()) {
    app::PlayScene(options.Scene, options.Window);
    return 0;
  }
  if (options.Online) {
    app::PlayOnline(options.Window, *std::move(games));
    return 0;
  }
  std::optional<app::OnlineServices> services;  // to load replays of online matches
  if (games) services.emplace(*std::move(games));
  if (!options.Window.Frames.empty()) {
    options.Window.Match.PlaysItself = true;
    app::SaveFrames(options.Window);
    return 0;
  }
  try {
    app::PlayInWindow(options.Window);
    return 0;
  } catch (const core::InvalidOperation& error) {
    if (!replay.empty() || !link.empty()) throw;
    std::cout << "No window can be opened here (" << error.what() << "): two bots play, told as text.\n";
    return PlayHeadless(options.Bots);
  }
} catch (const app::ContentIncomplete& error) {
  std::cerr << error.what() << '\n';
  return 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 2;
}
