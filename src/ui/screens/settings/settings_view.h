#pragma once

#include "ui/framework/view.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace assets {
struct ProviderAsset;
}

namespace ui {

struct LocalizedString;

// A line of the settings: a name, and the current value. The whole line is a button.
class SettingsButtonView : public AnimatedButton {
 public:
  static constexpr float Height = 116;
  static SettingsButtonView& Create(theme::Parent parent, std::string_view textKey, bool isSmall);

  // Adds a switch, with a word for each state. With `onlyTurnsOn`, the word replaces the switch once it is
  // on.
  void SetupToggle(std::string_view offKey, std::string_view onKey, bool isOn, bool onlyTurnsOn = false);
  bool ToggleStatus() const { return _toggle->IsOn(); }
  void SetToggleStatus(bool isOn);

  void SetOption(const LocalizedString& option);  // the chosen option, or an amount
  AnimatedButton& AddInfoButton();                // beside its name

 protected:
  void InteractableChanged() override;

 private:
  core::Ref<Text> _label, _option;
  core::Ref<Image> _path;  // the arrow at the end
  core::Ref<RectTransform> _gap;
  core::Ref<Toggle> _toggle;
  std::string _offKey, _onKey;
  bool _onlyTurnsOn = false;
};

// Signs the player in to a login provider or out, in the provider's own colours.
class ProviderButtonView : public AnimatedButton {
 public:
  static ProviderButtonView& Create(theme::Parent parent, const assets::ProviderAsset& look);

  void RefreshState(bool isLoggedIn);

 private:
  std::shared_ptr<const assets::ProviderAsset> _look;
  core::Ref<Image> _icon;
  core::Ref<Text> _label;
  std::optional<bool> _isLoggedIn;
};

// The lines of the settings, in groups of one or two columns.
class SettingsView : public RegularView {
 public:
  static SettingsView& Create();

  core::Event<> Updated;  // each frame

  void BeginGroup(int columns = 1);
  SettingsButtonView& ButtonAdd(std::string_view textKey);  // to the last group
  ProviderButtonView& AddProviderButton(const assets::ProviderAsset& look);
  void TransitionEnter();

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<RectTransform> _buttonHolder, _group;
  int _columns = 1;
  std::vector<core::Ref<AnimatedButton>> _buttonList;
};

}  // namespace ui
