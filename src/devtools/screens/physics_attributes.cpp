/*
 * Builds a list of number fields for a character's stats and passes the saved set on to the game.
 * An edit is stored at once as a preference of its own and also goes into `_info`, the JSON object
 * that the controller loaded at the start. The Save button raises PressedSaveStats, which the
 * controller answers with StatsSaved and the whole object as text. The function that creates the
 * screen listens to that event and hands the text to the settings or the preferences.
 */
#include "devtools/screens/physics_attributes.h"

#include "configuration/runtime_configuration.h"
#include "devtools/menu/option.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
#include "session/remote_settings.h"
#include "ui/kit/localization/localized_string.h"

namespace devtools {

namespace {

namespace stats = match::PhysicsStatsOverrideUtils;

// `Label` is shown to the developer. `Key` names the stat in the JSON and in its own preference,
// so a changed key no longer finds stored values.
struct Stat {
  const char *Label, *Key;
};
// The order here is the order on the screen. Labels and keys may differ, as in "Forehand" and
// "fronthand".
constexpr Stat kStats[] = {{"Serve Power", "servePower"},
                           {"Serve Accuracy", "serveAccuracy"},
                           {"Forehand Power", "fronthandPower"},
                           {"Forehand Accuracy", "fronthandAccuracy"},
                           {"Backhand Power", "backhandPower"},
                           {"Backhand Accuracy", "backhandAccuracy"},
                           {"Volley Power", "volleyPower"},
                           {"Volley Accuracy", "volleyAccuracy"},
                           {"Speed", "speed"},
                           {"Stamina", "stamina"}};

// Gives an object in any case, since the controller sets members on it. Text that is missing,
// broken or another kind of JSON, such as "[1]", counts as no stats.
json::Value ReadSaved() {
  const std::string text = core::Preferences::GetText(stats::StatsOverrideKey);
  if (text.empty()) return json::Object();
  try {
    json::Value saved = json::Parse(text);
    if (saved.IsObject()) return saved;
  } catch (const core::Error& error) {
    logging::Warning("The saved stats can't be read, so there are none: {reason}", {error.what()});
  }
  return json::Object();
}

}  // namespace

PhysicsAttributesDebugMenuView& PhysicsAttributesDebugMenuView::Create() {
  namespace theme = ui::theme;
  auto& view = ScreenView::Create<PhysicsAttributesDebugMenuView>("PhysicsAttributesDebugMenuView");
  view.SetTitle(ui::LocalizedString("Physics attributes"));
  ui::RectTransform& page = ui::RectTransform::Create("Page", &view.Content());
  page.Fill(theme::Margin, theme::Margin, theme::Margin, theme::Gap);
  // The column stays empty here; the controller's constructor fills it.
  view._statsRoot = &theme::CreateScrollColumn(page).content;
  return view;
}

PhysicsAttributesDebugMenuViewController::PhysicsAttributesDebugMenuViewController()
    : ScreenViewController(PhysicsAttributesDebugMenuView::Create()), _info(ReadSaved()) {
  // The fields work with doubles but floats are stored, so the limits are those of a float.
  constexpr double most = std::numeric_limits<float>::max();
  for (const Stat& stat : kStats)
    Number(
        stat.Label, {}, {-most, most, 0.1},
        [key = stats::SavedStatKey(stat.Key)] { return core::Preferences::GetFloat(key, 1); },
        [this, stat](double value) {
          // Stored under the stat's own key, from which the field is filled; without a stored
          // value it shows 1.
          core::Preferences::SetFloat(stats::SavedStatKey(stat.Key), float(value));
          core::Preferences::Save();
          // The game doesn't get this change until Save is pressed. Stats that aren't touched keep
          // what ReadSaved found for them.
          _info.Set(stat.Key, float(value));
        })
        .show(TView().GetStatsRoot());
  Action("Save", {}, [this] { TView().PressedSaveStats(); }).show(TView().GetStatsRoot());
  // Turns the press into StatsSaved, so that listeners get the finished text and need not know
  // `_info`.
  TView().Own(TView().PressedSaveStats.Add([this] { StatsSaved(json::Write(_info)); }));
}

std::shared_ptr<PhysicsAttributesDebugMenuViewController> CreatePhysicsAttributesDebugMenuViewController() {
  const auto screen = core::Make<PhysicsAttributesDebugMenuViewController>();
  screen->TView().Own(screen->StatsSaved.Add([](const std::string& info) {
    // The cast gives null when the running settings aren't the debug kind. With those, the stats
    // are handed over and switched on right away.
    if (auto* settings = dynamic_cast<configuration::DebugRuntimeConfiguration*>(session::Settings().get())) {
      settings->SetStatsOverrideInfo(info);
      settings->SetStatsOverride(true);
    } else {  // stored for the next start with a developer's settings
      // The same key that ReadSaved reads, so the next time this screen opens it starts from this
      // text.
      core::Preferences::SetText(stats::StatsOverrideKey, info);
      core::Preferences::SetInt("stats_override", 1);
      core::Preferences::Save();
    }
  }));
  return screen;
}

}  // namespace devtools
