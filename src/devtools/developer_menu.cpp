/*
 * Assembles the developer menu from pages of settings, actions and screens, and lists screens and
 * menu pages for display on their own. The constructor builds all that can exist without a
 * session. SetupSession supplies the services later, and until then the buttons that present a
 * screen do nothing. The settings' options hold getters and setters instead of values, so they
 * follow changes made elsewhere.
 */
#include "devtools/developer_menu.h"

#include "analytics/device_analytics_info.h"
#include "configuration/runtime_configuration.h"
#include "devtools/aids/bot_court_coverage_viewer.h"
#include "devtools/aids/champion_skill_tester.h"
#include "devtools/aids/crash_tester.h"
#include "devtools/aids/device_log.h"
#include "devtools/aids/football_goals.h"
#include "devtools/aids/fps_enforcer.h"
#include "devtools/aids/rudara_court_draw.h"
#include "devtools/aids/vertex_color_adjust.h"
#include "devtools/screens/animation_previews.h"
#include "devtools/screens/bag_simulation.h"
#include "devtools/screens/physics_attributes.h"
#include "devtools/screens/white_label.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/input/input.h"
#include "engine/ui/pointers.h"
#include "foundation/device/store.h"
#include "match/rules/bot/bot_rules.h"
#include "match/simulation/config/gameplay_content.h"
#include "platform/orvane_platform.h"
#include "session/remote_settings.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/framework/scene_wireframe.h"

namespace devtools {

namespace {

using configuration::DebugRuntimeConfiguration, configuration::ErrorDistributionType,
    configuration::ErrorType;
using foundation::TestStore;

// Creates the option for a setting of any type.
template <class T>
Option Setting(const char* name, T (DebugRuntimeConfiguration::*get)() const,
               void (DebugRuntimeConfiguration::*set)(T), DebugRuntimeConfiguration& settings) {
  const Category category;
  // Calls the getter each time the option is read. The settings are held by reference and must
  // outlive the option.
  const auto read = [&settings, get] { return (settings.*get)(); };
  // The type decides the kind of option at compile time: a bool gives a switch, a string a line of
  // text, an enum with named members a choice, and any other type a number. Branches that don't
  // fit T are discarded, so their conversions needn't compile for it.
  if constexpr (std::same_as<T, bool>) {
    return Switch(name, category, read, [&settings, set](bool on) { (settings.*set)(on); });
  } else if constexpr (std::same_as<T, std::string>) {
    return Line(name, category, read, [&settings, set](const std::string& text) { (settings.*set)(text); });
  } else if constexpr (core::NamedEnum<T>) {
    // Choices work with int64_t, so the enum is converted on the way out and back.
    return Choice(
        name, category, core::Members<T>(), [read] { return int64_t(read()); },
        [&settings, set](int64_t value) { (settings.*set)(T(value)); });
  } else {
    return Number(name, category, {-1000, 1000, 0.1}, read,
                  [&settings, set](double value) { (settings.*set)(T(value)); });
  }
}

// Creates the option for choosing a curve. Falls back to the first if the stored curve no longer exists.
template <class Curves>
Option Curve(const char* name, const Curves& curves, std::function<int32_t()> get,
             std::function<void(int32_t)> set) {
  std::vector<std::string> names;
  for (const match::NamedCurve& curve : curves) names.push_back(curve.Name);
  // Checked once, when the option is built: with four curves, a stored index of 4 or −1 is
  // replaced by 0. This has to happen before names, get and set are moved into the option.
  if (get() < 0 || get() >= std::ssize(names)) set(0);
  return Choice(name, {"Curves", 1}, std::move(names), std::move(get), std::move(set));
}

// Builds one choice for each table of curves. Five keep their index in the debug configuration,
// while the two for the ball's height keep it in the preferences.
std::vector<Option> Curves(DebugRuntimeConfiguration& settings) {
  using Height = configuration::BallHeightScoreCheatData;
  // Needed only while the options are built: Curve copies the names, and no option refers to the
  // content afterwards.
  const auto content =
      match::GameplayContent::Load(core::Folders::Content() / "gameplay", session::Settings());
  const match::GameplayParameters& strokes = content->Parameters;
  const match::CharacterCurveParameters& scores = content->CharacterCurves;
  // Makes a choice whose index lives in the preferences under the given key. The callbacks keep
  // only the pointer to the key, so its text must last as long as the option.
  const auto height = [](const char* name, const auto& curves, const char* key) {
    return Curve(
        name, curves, [key] { return core::Preferences::GetInt(key); },
        [key](int32_t index) {
          // Saved right after the change, so that the choice doesn't depend on an orderly end of
          // the program.
          core::Preferences::SetInt(key, index);
          core::Preferences::Save();
        });
  };
// Forms the accessors from the name: CURVE(RadialErrorByScore, ...) reads
// RadialErrorByScoreIndex() and writes with SetRadialErrorByScoreIndex(). The name must therefore
// match these methods exactly.
#define CURVE(Name, curves)                                          \
  Curve(                                                             \
      #Name, curves, [&settings] { return settings.Name##Index(); }, \
      [&settings](int32_t index) { settings.Set##Name##Index(index); })
  return {CURVE(RadialErrorByScore, strokes.RadialErrorByScoreCurves()),
          CURVE(RadialErrorMultiplierByNormalizedSwipeSpeed,
                strokes.RadialErrorMultiplierBySwipeNormalizedSpeedCurves()),
          CURVE(NormalizedSpeedByTime, content->Swipe.SpeedNormalizedWithTimeSwipingCurves()),
          CURVE(TimeToLandIncreaseByScore, strokes.TimeToLandIncreaseByScoreCurves()),
          CURVE(RelativeNssPenaltyByScore, strokes.RelativeNssPenaltyByScoreCurves()),
          height("ScoreByBallRelativeHeight", scores.ScoreByBallRelativeHeight,
                 Height::ScoreByBallRelativeHeightKey),
          height("ScoreByBallAbsoluteHeight", scores.ScoreByBallAbsoluteHeight,
                 Height::ScoreByBallAbsoluteHeightKey)};
#undef CURVE
}

// The settings of a developer's installation.
std::vector<Option> Settings(DebugRuntimeConfiguration& settings) {
  std::vector<Option> options = Curves(settings);
// Expanded for the rows of RUNTIME_VARIANTS, so a setting added there gets its option without a
// change here. Only the type and the name are used. As this function isn't a template, the code
// for rows that are left out must still compile.
#define SETTING(Type, Name, Release, Debug, Key)                             \
  if constexpr (!std::same_as<Type, int32_t>) /* those are curves */         \
    options.push_back(Setting<Type>(#Name, &DebugRuntimeConfiguration::Name, \
                                    &DebugRuntimeConfiguration::Set##Name, settings));
  RUNTIME_VARIANTS(SETTING)
#undef SETTING
  options.push_back(Switch(
      "TestWebCheckout", {}, [] { return core::Preferences::GetInt(TestStore::kHasWebCheckout) == 1; },
      [](bool on) {
        // Stored as 1 or 0. The getter takes any number other than 1 as off.
        core::Preferences::SetInt(TestStore::kHasWebCheckout, on);
        core::Preferences::Save();
      }));
  // These aren't stored: they last until the program ends.
  options.push_back(Switch(
      "SwipeBar", {}, [&settings] { return settings.SwipeBar(); },
      [&settings](bool on) { settings.SetSwipeBar(on); }));
  options.push_back(Number(
      "CustomSlowdownFactor", {}, {0, 10, 0.1}, [&settings] { return settings.CustomSlowdownFactor(); },
      [&settings](double factor) { settings.SetCustomSlowdownFactor(float(factor)); }));
  // The mode is read from the UI's settings but written through the session's override, so the
  // option shows a new mode only once the override has reached the UI.
  options.push_back(Choice(
      "DualCharacterEffectMode", {}, core::Members<configuration::DualCharacterEffectMode>(),
      [] { return int64_t(ui::DualCharacterSettings::Mode); },
      [](int64_t mode) {
        session::OverrideDualCharacterEffectMode(configuration::DualCharacterEffectMode(mode));
      }));
  return options;
}

// Returns the whole configuration, as it applies now.
std::string GetFormattedRemoteConfiguration() {
  return json::Write(json::From(session::Settings()->RemoteConfiguration()), 2);
}

// This option has a function that builds its content under the page it is given, instead of a
// getter and a setter.
Option RemoteConfiguration() {
  return {"RemoteConfiguration", {}, [](ui::theme::Parent page) {
            const auto letters = ui::theme::Plain(core::Color::White, 30).At(ui::Align::Left).Wrapped();
            ui::Text& text = ui::theme::CreateText(page, "", letters);
            text.GetObject().name = "RemoteConfiguration";
            // Set before the text, so that characters in the configuration that look like tags are
            // shown as they stand.
            text.SetTags(false);
            // Fetched when the content is built, not when the menu is created, so that it shows
            // the configuration of that moment.
            text.SetText(GetFormattedRemoteConfiguration());
          }};
}

// This and the next two are plain functions with one signature, because the screen buttons and the
// list of screens take function pointers.
ui::ViewController::Pointer MakeBagSimulation(const ui::Services& services) {
  return core::Make<BagSimulationViewController>(services);
}
// Takes the services only to fit that signature; the screen is created without them.
ui::ViewController::Pointer MakePhysicsAttributes(const ui::Services&) {
  return CreatePhysicsAttributesDebugMenuViewController();
}
ui::ViewController::Pointer MakeWhiteLabel(const ui::Services& services) {
  // The configuration is read for each new screen, so a change to it shows the next time the
  // screen is opened.
  return core::Make<WhiteLabelCoachOverlayIntroViewController>(services, WhiteLabelConfig::Read());
}

}  // namespace

// The aids register their own pages and frame steps when they are constructed, so creating them is
// enough here and nothing below calls them.
DeveloperMenu::DeveloperMenu()
    : _aids{std::make_shared<BotCourtCoverageViewer>(), std::make_shared<RudaraCourtDraw>(),
            std::make_shared<FootballGoals>(),          std::make_shared<FPSEnforcer>(),
            std::make_shared<VertexColors>(),           std::make_shared<ChampionSkillTester>()} {
  // Only the debug configuration has the setters that the options need. With another kind the cast
  // gives null, and neither the settings page nor the in-game ads are created. The options keep a
  // reference to this object.
  if (auto* settings = dynamic_cast<DebugRuntimeConfiguration*>(session::Settings().get())) {
    _pages.push_back(Add({"Development", Settings(*settings)}));
    _inGameAds.emplace(_session);
  }
  _pages.push_back(Add({"Remote configuration", {RemoteConfiguration()}}));
  _pages.push_back(Add({"White Label", {Action("Create Players", {"White Label", 2}, [this] {
                          _session.Cheats.Ask("CreateWhiteLabelPlayers");
                        })}}));
  _pages.push_back(Add({"Game",
                        {Action("Frames a second", {}, InternalRudaraDebugMenu::ToggleFps),
                         Action("Restart", {}, [this] { _session.Restart(); })},
                        2},
                       Place::Buttons));
  // Two groups share this title: first the buttons that choose a failure and spawn a tester, then
  // the switches for repeated failures.
  _pages.push_back(Add({"Crashes", CrashTester::CreateButtons(), 1}, Place::Buttons));
  _pages.push_back(Add({"Crashes", FirebaseCrashTester::CreateSwitches(), 1}, Place::Buttons));
  // Physics attributes has an action of its own because it can open without a session. The other
  // four go through Present, which needs the session's services.
  _pages.push_back(
      Add({"Screens",
           {ScreenButton("Bag simulation", MakeBagSimulation),
            Action("Physics attributes", {}, [this] { ShowPhysicsAttributes(); }),
            ScreenButton("Roulette", CreateRouletteSpins), ScreenButton("Tower's cards", CreateTowerCards),
            ScreenButton("White label accounts", MakeWhiteLabel)},
           2},
          Place::Buttons));
  // Captures nothing, so the function stays valid when this menu is gone.
  ui::DualCharacterSettings::Pointer = [] { return ui::Pointers::ToWorld(input::Input::PointerPosition()); };
}

void DeveloperMenu::SetupSession(const ui::Services& services,
                                 std::shared_ptr<const analytics::AnalyticsLoadingState> loading) {
  // Buttons look at _session when they are pressed, so those created in the constructor work from
  // here on.
  _session.Services = services;
  const auto platform = platform::OrvanePlatform::Registered();
  // Null if no platform is registered or if it has no device information; DeviceLog then leaves
  // out the memory lines.
  const auto device = platform ? platform->DeviceInfo : nullptr;
  _device = Add(DeviceLog(device ? std::make_shared<analytics::DeviceAnalyticsInfo>(device) : nullptr,
                          std::move(loading)));
}

// Keeps only the function, so each press that finds a screen to present on creates a new one.
Option DeveloperMenu::ScreenButton(std::string name,
                                   ui::ViewController::Pointer (*create)(const ui::Services& services)) {
  return Action(std::move(name), {}, [this, create] { Present(create); });
}

void DeveloperMenu::Present(ui::ViewController::Pointer (*create)(const ui::Services& services)) {
  // Without a session, or while there is no screen other than a loading one, the press has no
  // effect and the menu stays open. That is why it is hidden only after both checks.
  if (!_session.Services) return;
  ui::ViewController* const screen = _session.Services->Wireframe->CurrentNonLoadingViewController();
  if (!screen) return;
  _menu.Hide();
  screen->PresentViewController(create(_session.Services));
}

// Doesn't use the session's screens: a match may run without a session, and they don't show over matches.
void DeveloperMenu::ShowPhysicsAttributes() {
  // One less than the menu's own depth, so that the two don't share a depth.
  constexpr float depth = InternalRudaraDebugMenu::Depth - 1;
  _menu.Hide();
  _physicsAttributes = CreatePhysicsAttributesDebugMenuViewController();
  // With no parent given, the view doesn't depend on a screen of the session. It is put in place
  // before the controller is told to present itself.
  _physicsAttributes->View()->AddAsSubview(nullptr, ui::RelativeViewPlacement::Above, depth);
  _physicsAttributes->PresentImplementation();
  _keys.ConsumesKeys = true;
  // The session's screens don't know this one, so Escape is handed to it here as the back key.
  _keys.EscapeKeyUp = [this] { _physicsAttributes->OnApplicationBackKeyPressed(); };
  // Handles the keys before the screens behind it do.
  _keysStep = core::Frame::Add(core::Phase::Input, "physics attributes' keys", [this] {
    // The step goes on after the screen has closed, so keys are handled only while there is still
    // a view.
    if (_physicsAttributes->View()) _keys.Update();
  });
}

// Pictures

namespace {

// Wraps a menu of its own in a view controller: showing it runs open, and hiding it hides the
// menu. Both callbacks share the menu, which keeps it alive as long as either of them exists.
ui::ViewController::Pointer ShowMenu(const ui::Services& services,
                                     std::function<void(InternalRudaraDebugMenu&)> open) {
  const auto menu = core::Make<DeveloperMenu>();
  menu->SetupSession(services);
  return ui::ShownBy([menu, open = std::move(open)] { open(menu->Menu()); }, [menu] { menu->Menu().Hide(); });
}

ui::ViewController::Pointer MakeButtons(const ui::Services& services) {
  return ShowMenu(services, [](auto& menu) { menu.Show(); });
}
ui::ViewController::Pointer MakeLog(const ui::Services& services) {
  return ShowMenu(services, [](auto& menu) {
    // Two sample entries, a warning and an error with an exception, so that the log has something
    // to show.
    logging::Warning("The court of {tour} is still being downloaded", {"Tour2"});
    logging::Error(core::InvalidOperation("the connection is closed"), "Match {matchId} can't be joined",
                   {"7f3a"});
    menu.Show(InternalRudaraDebugMenu::Tab::Log);
  });
}
ui::ViewController::Pointer MakePages(const ui::Services& services) {
  return ShowMenu(services, [](auto& menu) { menu.Show(InternalRudaraDebugMenu::Tab::Menu); });
}
// Named arrays, because a string literal can't be a template argument for MakePage. ShowPage gets
// these titles, so they must equal those the pages were added with, such as "Device" in DeviceLog.
constexpr char kCurrency[] = "Currency / Stats", kEvents[] = "Events", kEventList[] = "Event list",
               kTours[] = "Tour & League", kMigration[] = "Migration", kBoosters[] = "Boosters",
               kGameplay[] = "Gameplay", kPopups[] = "Popups", kBotAreas[] = "Bot areas",
               kDevice[] = "Device", kRemoteConfiguration[] = "Remote configuration";
// Taking the title as a template argument gives each page a plain function without captures, which
// the list below can hold as a pointer.
template <const char* title>
ui::ViewController::Pointer MakePage(const ui::Services& services) {
  return ShowMenu(services, [](auto& menu) {
    menu.Show();
    menu.ShowPage(title);
  });
}

// Bag simulation, roulette, tower's cards and white label use the same functions as the menu's
// buttons, so a change to one of these shows in both places.
constexpr ui::ListedScreen kScreens[] = {{"DebugMenuButtons", MakeButtons},
                                         {"DebugMenuLog", MakeLog},
                                         {"DebugMenuPages", MakePages},
                                         {"DebugMenuCurrency", MakePage<kCurrency>},
                                         {"DebugMenuEvents", MakePage<kEvents>},
                                         {"DebugMenuEventList", MakePage<kEventList>, 1},
                                         {"DebugMenuTours", MakePage<kTours>},
                                         {"DebugMenuMigration", MakePage<kMigration>},
                                         {"DebugMenuBoosters", MakePage<kBoosters>},
                                         {"DebugMenuGameplay", MakePage<kGameplay>},
                                         {"DebugMenuPopups", MakePage<kPopups>},
                                         {"DebugMenuBotAreas", MakePage<kBotAreas>},
                                         {"DebugMenuDevice", MakePage<kDevice>},
                                         {"DebugMenuRemoteConfiguration", MakePage<kRemoteConfiguration>},
                                         {"BagSimulationView", MakeBagSimulation},
                                         {"PhysicsAttributesDebugMenuView", MakePhysicsAttributes},
                                         {"RouletteSpinsView", CreateRouletteSpins, 1},
                                         {"TowerCardsView", CreateTowerCards, 1},
                                         {"WhiteLabelCoachOverlayView", MakeWhiteLabel}};

}  // namespace

// constinit demands initialisation at compile time, so code that runs during the start of the
// program can already read the folder.
constinit const ui::ScreenFolder Screens{"devtools", kScreens};

}  // namespace devtools
