#pragma once

#include "ui/cards/attribute_views.h"

namespace ui {

enum class CompareSide : uint8_t { Player, Opponent };
// Dark: over a match. Light: in a screen's own light panel, where rows are lower.
enum class CompareLook : uint8_t { Dark, Light };

// One attribute of two lineups: both values, and an arrow beside the better one.
class AttributeCompareView : public core::Behaviour {
 public:
  static AttributeCompareView& Create(theme::Parent parent, CompareLook look);

  void ResetAttributes(const ItemAttributeData& attribute);  // shows the attribute's name, without values
  // With a slowdown factor, bars are scaled to whole lineups; without one, to what a single card can reach.
  void SetupAttribute(CompareSide side, const ItemAttributeData& attribute,
                      std::optional<float> slowdownFactor = {}, bool animPlay = false);
  // The value with all cards at their highest level, shown by SetMaxStatsVisible.
  void SetupFullAttribute(CompareSide side, const ItemAttributeData& attribute,
                          std::optional<float> slowdownFactor = {});
  // Shows `change` beside the value, which already includes it. No-op if 0.
  void ShowChange(CompareSide side, int32_t change);
  void SetMaxStatsVisible(bool visible);
  void SetupTooltip(core::Transform& holder);  // a touch explains the attribute

 private:
  struct Number {
    int32_t value = 0;
    float normalized = 0;
  };
  static Number NumberOf(const ItemAttributeData& attribute, std::optional<float> slowdownFactor);
  struct Half {
    core::Ref<Text> value;
    core::Ref<Bar> bar;
    core::Ref<Image> arrow;
    std::optional<Number> now, full;
  };
  Half& Of(CompareSide side) { return _halves[static_cast<size_t>(side)]; }
  void Show();
  core::Color InkOf(const Number& own, const std::optional<Number>& other) const;
  void TooltipShow();

  CompareLook _look = CompareLook::Dark;
  core::Ref<Image> _icon, _pill;  // dark rows have an icon, light ones a pill
  core::Ref<Text> _name;
  std::array<Half, 2> _halves;
  std::optional<ItemAttributeData> _attribute;
  core::Ref<core::Transform> _tooltipHolder;
  bool _showsMax = false;
};

// Compares two lineups side by side. Their ItemAttributes come from GetDeckAttributes.
class PanelCompareStatsView : public core::Behaviour {
 public:
  static constexpr float Width = 956, LightWidth = 1045;
  static PanelCompareStatsView& Create(theme::Parent parent, CompareLook look = CompareLook::Dark);

  void SetupDeckPower(int32_t playerDeckPower, int32_t opponentDeckPower);
  void SetupAttributes(const ItemAttributes& player, const ItemAttributes& opponent, float slowdownFactor);
  // Fills in one side. With `animPlay`, the rows appear one after the other.
  void SetupAttributes(CompareSide side, const ItemAttributes& attributes, float slowdownFactor,
                       bool animPlay);
  void ResetAttributes(const ItemAttributes& attributes);
  // Shows how much the special rules of a match change one side's values. `now` are the values under these
  // rules, `before` those without them.
  void ShowChanges(CompareSide side, const ItemAttributes& now, const ItemAttributes& before);
  void SetMaxStatsVisible(bool visible);
  void SetupTooltips(core::Transform& holder);

 private:
  void MakeRows(size_t count);
  void BuildPower();
  void BuildLightPower();

  CompareLook _look = CompareLook::Dark;
  core::Ref<Image> _deckPower;
  std::array<core::Ref<Image>, 2> _powers;
  std::vector<core::Ref<AttributeCompareView>> _compareViews;
};

}  // namespace ui
