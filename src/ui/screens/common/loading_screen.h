#pragma once

#include "configuration/download_settings.h"
#include "engine/core/task.h"
#include "ui/framework/scene_wireframe.h"

namespace assets {
class AssetBundleWrapper;
class IAssetBundleLibrary;
}  // namespace assets
namespace configuration {
class IRuntimeConfiguration;
}
namespace core {
class Tween;
}
namespace metagame {
class IMetagameViewNavigationCache;
}

namespace ui {

class Bar;
class Image;
class Text;

// The bar with its percentage, which never moves back.
class LoadingBarView : public core::Behaviour {
 public:
  CLONEABLE(LoadingBarView)
  static LoadingBarView& Create(core::Transform& parent);

  void SetValue(float value);
  void ContinueFrom(const LoadingBarView& other);
  void ForceCompletion(std::function<void()> callback, float seconds);  // runs full, then calls back

 private:
  void Show(float value);
  core::Tween& MoveTo(float value, float seconds);

  core::Ref<Bar> _bar;
  core::Ref<Text> _label;
  core::Ref<core::Tween> _movement;
  float _lastValue = 0;
  bool _forceCompletion = false;
};

// The background picture, from a bundle that operators may exchange.
struct LoadingBackground;

class LoadingView : public CanvasView {
 public:
  static LoadingView& Create();

  std::shared_ptr<ILoadProgress> Progress;  // shown by the bar
  void SetupVersion(const std::string& version);
  void SetupProgressMessage(const std::string& message);
  void SetupLoadingMessage(const LocalizedString& message);
  void ApplyCustomizationBundle(assets::AssetBundleWrapper& bundle);
  void ToggleUI(bool enable);  // the bar and the texts
  void ForceCompletion(std::function<void()> callback, float seconds);

 protected:
  void Update() override;

 private:
  void Paint(const LoadingBackground& background);
  void FitBackground();
  void ShowPlayerId();

  core::Ref<Image> _background;
  core::Ref<LoadingBarView> _loadingBar;
  core::Ref<Text> _loadingMessageLabel, _progressLabel, _version, _playerId;
};

// Covers the game while it starts, and whenever a screen takes its time.
class LoadingViewController final : public ViewControllerImplementation<LoadingView>,
                                    public ILoadingViewController {
 public:
  // Without a library, the usual picture is shown. `test` is the player's variant in an A/B test of this
  // screen. In ExistentLoadingBarWithNewCalibration, hints change sooner. `navigation` may be null.
  LoadingViewController(std::shared_ptr<assets::IAssetBundleLibrary> assetBundleLibrary,
                        std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                        std::optional<configuration::LoadingScreenTest> test = std::nullopt,
                        std::shared_ptr<metagame::IMetagameViewNavigationCache> navigation = nullptr);

  ViewController& Controller() override { return *this; }
  void SetupLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) override;
  void SetupProgressMessage(const std::string& message) override { TView().SetupProgressMessage(message); }
  void ForceCompletion(std::function<void()> callback) override;

 protected:
  void Present() override;
  void Dismiss() override { _isPresented = false; }

 private:
  core::Task<> ChangeLoadingMessage();
  core::Task<> LoadBackground();

  const std::shared_ptr<assets::IAssetBundleLibrary> _assetBundleLibrary;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const std::shared_ptr<metagame::IMetagameViewNavigationCache> _navigation;
  const std::shared_ptr<SmoothProgress> _progress;
  const double _secondsToChangeMessage;
  bool _isPresented = false;
};

}  // namespace ui
