#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// The background of attributes in light popups, where white text needs one.
extern const Surface AttributePanel;

// Creates a disc for an attribute. ShowAttribute gives it the attribute's icon and colour.
Image& CreateAttributeIcon(theme::Parent parent, float size);
void ShowAttribute(Image& icon, const ItemAttributeData& attribute);
// Opens a tooltip above the icon, or below it. Its parent is `holder`, so that widgets after the icon don't
// cover it.
void ExplainAttribute(const Image& icon, const ItemAttributeData& attribute, core::Transform& holder,
                      bool opensDownwards = false);

// A value as a row shows it: as text, and as a share of the bar.
struct AttributeNumber {
  std::string Text;
  float Normalized = 0;
};
AttributeNumber CardNumber(const ItemAttributeData& attribute);
AttributeNumber LineupNumber(const ItemAttributeData& attribute, float slowdownFactor);

// One attribute's icon, name, value and bar, and how an upgrade or a level cap changes it.
class UpgradeableAttributeView : public core::Behaviour {
 public:
  enum class Ground : uint8_t { Light, Dark };  // the background behind the view
  static UpgradeableAttributeView& Create(theme::Parent parent, Ground ground);
  void MakeNarrow();  // so that two views fit side by side

  struct Values {
    AttributeNumber Current;
    std::optional<AttributeNumber> Comparison;  // the value after the upgrade
    std::optional<AttributeNumber> Max;         // shown by SetMaxStatsVisible
    std::optional<AttributeNumber> Uncapped;    // the value without the cap that the character's level sets
  };
  void SetupAttribute(const ItemAttributeData& attribute, Values values);
  // Shows the attribute under a level cap. The bar also shows its value without the cap.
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

// One attribute of a string: icon, name and tier, and a short description where there is room.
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
