#pragma once

#include "engine/core/json.h"
#include "ui/kit/screen_view.h"

namespace devtools {

// The stats with which the player's character runs and strikes, to be typed in. Each is remembered at once.
class PhysicsAttributesDebugMenuView : public ui::ScreenView {
 public:
  static PhysicsAttributesDebugMenuView& Create();

  ui::RectTransform& GetStatsRoot() const { return *_statsRoot; }
  core::Event<> PressedSaveStats;

 private:
  core::Ref<ui::RectTransform> _statsRoot;
};

class PhysicsAttributesDebugMenuViewController final
    : public ui::ScreenViewController<PhysicsAttributesDebugMenuView> {
 public:
  PhysicsAttributesDebugMenuViewController();

  core::Event<const std::string&> StatsSaved;  // all of them, as a JSON object

 private:
  json::Value _info;
};

// What it saves holds for the next matches of a developer.
std::shared_ptr<PhysicsAttributesDebugMenuViewController> CreatePhysicsAttributesDebugMenuViewController();

}  // namespace devtools
