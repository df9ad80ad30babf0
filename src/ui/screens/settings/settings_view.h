#pragma once

#include "ui/framework/view.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace assets {
struct ProviderAsset;
}

namespace ui {

struct LocalizedString;

// A line of the settings: what it is about, and how that stands. All of it is one button.
class SettingsButtonView : public AnimatedButton {
 public:
  static constexpr float Height = 116;
  static SettingsButtonView& Create(theme::Parent parent, std::string_view textKey, bool isSmall);

  // A switch, with a word for either state. Where the player can only turn it on, the word alone says that it is.
  void SetupToggle(std::string_view offKey, std::string_view onKey, bool isOn, bool onlyTurnsOn = false);
  bool ToggleStatus() const { return _toggle->IsOn(); }
  void SetToggleStatus(bool isOn);

  void SetOption(const LocalizedString& option);  // which was chosen, or how much
  AnimatedButton& AddInfoButton();                // beside its name

 protected:
  void InteractableChanged() override;

 private:
  core::Ref<Text> _label, _option;
  core::Ref<Image> _path;  // leads on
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

// Lines in groups, of which some stand two side by side.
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
