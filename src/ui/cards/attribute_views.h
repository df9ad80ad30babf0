#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// What attributes stand on in light popups, where white words need a ground.
extern const Surface AttributePanel;

// An attribute's sign on a disc in its colour.
Image& CreateAttributeIcon(theme::Parent parent, float size);
void ShowAttribute(Image& icon, const ItemAttributeData& attribute);
// A tooltip over the icon, or below it. It lies on the holder, above whatever comes after.
void ExplainAttribute(const Image& icon, const ItemAttributeData& attribute, core::Transform& holder,
                      bool opensDownwards = false);

// A value as a row shows it: in words, and as a share of the bar.
struct AttributeNumber {
  std::string Text;
  float Normalized = 0;
};
AttributeNumber OnCard(const ItemAttributeData& attribute);
AttributeNumber OfLineup(const ItemAttributeData& attribute, float slowdownFactor);

// Icon, name, value and bar of one attribute, and what an upgrade or a level cap makes of it.
class UpgradeableAttributeView : public core::Behaviour {
 public:
  enum class Ground : uint8_t { Light, Dark };  // what it lies on
  static UpgradeableAttributeView& Create(theme::Parent parent, Ground ground);
  void MakeNarrow();  // for two side by side

  struct Values {
    AttributeNumber Current;
    std::optional<AttributeNumber> Comparison;  // after the upgrade
    std::optional<AttributeNumber> Max;         // SetMaxStatsVisible
    std::optional<AttributeNumber> Uncapped;    // without the cap that the character's level sets
  };
  void SetupAttribute(const ItemAttributeData& attribute, Values values);
  // As it plays under a level cap; the bar also shows what it would be without.
  void SetupAttributeWithCap(const ItemAttributeData& capped, const ItemAttributeData& uncapped,
                             float slowdownFactor);

  void SetupTooltip(core::Transform& holder);  // a touch explains the attribute
  void SetMaxStatsVisible(bool visible);
  void ShowImprovementAttributes(bool shown);

  const std::string& ValueText() const { return _value->GetText(); }
  const std::string& ImprovementText() const { return _improvement->GetText(); }
  float Progress() const { return _progressBar->value; }
  float Improvement() const { return _improvementBar->value; }

 private:
  void TooltipShow();
  void ShowIdentity(const ItemAttributeData& attribute);
  void ShowCurrent();
  void ShowComparison();
  void ShowExtra();
  void SetBars(float progress, float improvement, core::Color improvementColor);

  Ground _ground = Ground::Light;
  std::optional<ItemAttributeData> _attribute;
  core::Ref<core::Transform> _tooltipHolder;
  core::Ref<Image> _icon, _improvementIcon;
  core::Ref<Text> _name, _value, _improvement, _extra;
  core::Ref<Bar> _improvementBar, _progressBar;  // the second lies over the first
  Values _values;
};

// What a string is good for: icon, name and tier, and a few words when there is room.
class ConsumableAttributeView : public core::Behaviour {
 public:
  static ConsumableAttributeView& Create(theme::Parent parent);

  void SetupAttribute(const ItemAttributeData& attribute, bool displayTier, bool displayDescription);
  void SetupTooltip(core::Transform& holder);  // a touch explains the attribute

 private:
  void TooltipShow();

  core::Ref<Image> _icon, _tier;
  core::Ref<Text> _name, _description;
  std::optional<ItemAttributeData> _attribute;
  core::Ref<core::Transform> _tooltipHolder;
};

}  // namespace ui
