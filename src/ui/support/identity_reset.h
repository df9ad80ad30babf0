#pragma once

#include "engine/core/scene_object.h"
#include "ui/support/support_sdk.h"

namespace ui {
class Button;
class Text;
}  // namespace ui

namespace support {

// Shows the name and address under which the player writes, and lets them reset both.
class ZendeskIdentityResetView : public core::Behaviour {
 public:
  static ZendeskIdentityResetView& Create(core::Transform& parent, ISupportSdk& sdk);

  void ResetIdentityData();
  bool HasValidNameAndEmail() const;

 private:
  void OnWindowChanged(bool open);
  core::Ref<ISupportSdk> _sdk;
  core::Ref<ui::Text> _name, _email;
};

}  // namespace support
