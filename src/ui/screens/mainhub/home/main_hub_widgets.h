#pragma once

#include "engine/core/color.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace assets {
class RemoteBundleAssetsFactory;
}

namespace ui {

class MainHubWidgetView;
class RectTransform;

// How a tile looks in one state of its feature.
struct MainHubWidgetStateCustomization {
  std::string StateName, FeatureIcon;
  std::optional<core::Color> Light, Dark;  // the tile's background; by default the usual one
  int32_t OrderRanking = 0;                // tiles with a lower number stand higher
  bool BadgeEnabled = false, ProgressBarEnabled = false;
  bool IsActive = false;  // the tile's foot lights up
};
struct MainHubWidgetData {
  std::string FeatureName;
  bool RightSide = false;
  bool HasNewState = false;  // marked as new until the player touches the tile
  int32_t UniqueId = 0;      // index of the bit that records that touch
  std::vector<MainHubWidgetStateCustomization> States;

  const MainHubWidgetStateCustomization* GetStateByName(std::string_view name) const;  // null: none
};

// Replaces home's own tiles if operators want that: two columns of features, as listed in an asset bundle.
class MainHubWidgets final : public HomePart {
 public:
  MainHubWidgets(const HubRef& hub, MainMenuView& home);
  ~MainHubWidgets() override;
  void Present() override;
  void Update() override;
  void Dismiss() override;

  // Adds one feature's tile after the others have loaded. Without `rightSide`, the tile appears on its usual
  // side.
  void LoadAndPresentWidget(std::string_view featureName, std::optional<bool> rightSide = {});
  void LayoutChangeSpacing(float spacing);  // of both columns

 private:
  core::Task<> InitializeAndBuildWidgets();
  std::vector<std::shared_ptr<const MainHubWidgetData>> LoadWidgetData() const;
  void AddWidget(std::shared_ptr<const MainHubWidgetData> data, bool rightSide);
  void OrderWidgets();

  const std::shared_ptr<assets::RemoteBundleAssetsFactory> _assets;  // null: home has its own tiles
  core::Ref<RectTransform> _left, _right;
  std::vector<core::Ref<MainHubWidgetView>> _widgets;
};

}  // namespace ui
