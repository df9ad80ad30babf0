#pragma once

#include "engine/core/json.h"
#include "ui/kit/screen_view.h"

namespace devtools {

// Lets developers type in the stats with which their character runs and strikes. Each is stored at once.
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

// Creates the screen for entering stats. Saved stats apply to the developer's next matches.
std::shared_ptr<PhysicsAttributesDebugMenuViewController> CreatePhysicsAttributesDebugMenuViewController();

}  // namespace devtools
