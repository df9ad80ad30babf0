/*
 * Builds a panel with one row for each entry of DeckStats, the player's values on the left and the
 * opponent's on the right. Create places the rows from top to bottom, and CreateRow fills each
 * one. The layout is made once from the values given, and nothing here updates it later.
 */
#include "presentation/hud/scores/stats_compare_view.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;

const std::array<DeckStat, 6> DeckStats{{{"agility", "attribute_agility_label"},
                                         {"stamina", "attribute_stamina_label"},
                                         {"serve", "attribute_serve_label"},
                                         {"volley", "attribute_volley_label"},
                                         {"forehand", "attribute_forehand_label"},
                                         {"backhand", "attribute_backhand_label"}}};

namespace {

constexpr float kRowHeight = 92, kEdge = 36;

void CreateRow(core::Transform& panel, float y, const DeckStat& stat, float player, float opponent) {
  theme::Place(theme::CreatePanel(panel, {}, theme::DarkRow), {0, y},
               {StatsCompareView::Width - 2 * kEdge, kRowHeight - 12});
  theme::Place(theme::CreateIcon(panel, stat.Icon), {-190, y}, {56, 56});
  ui::Text& name = theme::CreateText(panel, "", theme::Strong(core::Color::White, 40));
  theme::Place(name, {20, y}, {340, kRowHeight});
  ui::Localizer::ApplyLocalization(&name, stat.NameKey);

  // The values are compared before they are cut to whole numbers, so 12.7 against 12.3 shows 12
  // twice but still marks the first as better. Equal values leave both sides pale and without an
  // arrow.
  const auto show = [&](float side, float value, float other) {
    const bool isBetter = value > other;
    theme::Place(theme::CreateText(panel, std::to_string(int32_t(value)),
                                   theme::Strong(isBetter ? theme::Gain : theme::Pale, 52)),
                 {side * 360, y}, {130, kRowHeight});
    if (isBetter)
      theme::Place(theme::CreateIcon(panel, side < 0 ? "back" : "next"), {side * 262, y}, {44, 44});
  };
  show(-1, player, opponent);
  show(1, opponent, player);
}

}  // namespace

StatsCompareView& StatsCompareView::Create(core::Transform& parent, const Values& player,
                                           const Values& opponent) {
  // Six rows of 92 and two edges of 36 make a height of 624. Counted from the centre, the first
  // row lies at 312 - 36 - 46 = 230 and the last at -230.
  const float height = kRowHeight * float(DeckStats.size()) + 2 * kEdge;
  ui::Image& panel = theme::CreatePanel(parent, {Width, height}, theme::DarkPanel);
  panel.GetObject().name = "StatsCompareView";
  panel.takesTouches = false;
  for (size_t i = 0; i < DeckStats.size(); ++i)
    CreateRow(panel.GetTransform(), height / 2 - kEdge - kRowHeight * (float(i) + 0.5f), DeckStats[i],
              player[i], opponent[i]);
  return panel.GetObject().Add<StatsCompareView>();
}

}  // namespace presentation
