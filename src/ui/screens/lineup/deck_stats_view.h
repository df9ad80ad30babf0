#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// A lineup's attributes, on dark glass beside its champion. Rows are created once and then reused.
class DeckStatsView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{336, 564};
  static DeckStatsView& Create(theme::Parent parent);

  core::Event<> CloseClicked;

  void SetupAttributes(const ItemAttributes& attributes, float slowdownFactor);
  // Shows the attributes with all cards capped at a level, and the full values beside them.
  void SetupCappedAttributes(const ItemAttributes& capped, const ItemAttributes& uncapped,
                             float slowdownFactor);
  void ShowCloseButton(bool shown) { _closeButton->SetActive(shown); }
  void SetColors(core::Color main, core::Color dark, core::Color light);  // in place of dark glass

 private:
  struct Row {
    std::optional<ItemAttributeData> attribute;
    core::Ref<Image> icon;
    core::Ref<Text> name, value, uncapped;
    core::Ref<Bar> bar;
  };
  Row& RowAt(size_t index);
  void Show(const ItemAttributes& attributes, const ItemAttributes* uncapped, float slowdownFactor);

  std::deque<Row> _rows;
  core::Ref<core::SceneObject> _closeButton;
};

// Replaces DeckStatsView while the player chooses a level cap to look at.
class LevelCapMenu : public core::Behaviour {
 public:
  static LevelCapMenu& Create(theme::Parent parent);

  core::Event<int32_t> LevelSelected;
  core::Event<> CloseClicked;

  void Setup(std::span<const int32_t> levelCaps, int32_t deckPower);
  void SetColors(core::Color main, core::Color dark, core::Color light);

 private:
  core::Ref<Text> _powerValue;
  core::Ref<RectTransform> _buttonHolder;
};

}  // namespace ui
