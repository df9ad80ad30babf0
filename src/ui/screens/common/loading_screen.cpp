#include "ui/screens/common/loading_screen.h"

#include "assets/bundles/client_details.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/shared_random.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "foundation/modules/player_profile.h"
#include "foundation/values/string_extensions.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;

struct LoadingBackground {
  core::Color Sky = theme::Rgb(0x12408F), Horizon = theme::Rgb(0x7CCBFF), Court = theme::Rgb(0x2E7FE0),
              Surround = theme::Rgb(0x174FB4);
  std::string Portrait = "portrait_Maya";
};

}  // namespace ui

FIELDS(ui::LoadingBackground, {"Sky", &R::Sky}, {"Horizon", &R::Horizon}, {"Court", &R::Court},
       {"Surround", &R::Surround}, {"Portrait", &R::Portrait})

namespace ui {

static constexpr const char* kBundle = "loadingscreenassetbundle";

// The bar

LoadingBarView& LoadingBarView::Create(core::Transform& parent) {
  Bar& bar = theme::CreateProgressBar(parent, theme::Tone::Blue);
  auto& view = bar.GetObject().Add<LoadingBarView>();
  view._bar = &bar;
  view._label = &theme::CreateText(bar, "0%", theme::Strong(core::Color::White, 44));
  return view;
}

core::Tween& LoadingBarView::MoveTo(float value, float seconds) {
  if (_movement) _movement->Kill();
  const float from = _bar->value;
  core::Tween& movement = core::Tween::Run(*this, seconds, [this, from, value](float progress) {
    _bar->value = core::Lerp(from, value, progress);
    _label->SetText(std::to_string(int(std::min(_bar->value, 1.f) * 100)) + "%");
  });
  movement.InRealTime();
  _movement = &movement;
  return movement;
}

void LoadingBarView::SetValue(float value) {
  constexpr float least = 1e-6f, seconds = 1.5f;
  if (_forceCompletion || value < _lastValue + least) return;
  MoveTo(value, seconds).Eased(core::Ease::OutExpo);
  _lastValue = value;
}

void LoadingBarView::ForceCompletion(std::function<void()> callback, float seconds) {
  _forceCompletion = true;
  MoveTo(1.01f, seconds).Eased(core::Ease::Linear).OnEnd(std::move(callback));
}

// The view

LoadingView& LoadingView::Create() {
  constexpr float depth = 8;
  auto& view = Canvas::Create("LoadingView", depth).GetObject().Add<LoadingView>();
  view._background = &RectTransform::Create("Background", &view.GetTransform());
  view.Paint({});
  theme::Pin(theme::CreateText(view, "COURTFALL", theme::GoldTitle(190)), {0.5f, 1}, {0, -330}, {1000, 240});
  view._loadingMessageLabel = &theme::CreateText(view, "", theme::Strong(core::Color::White, 46).Wrapped());
  theme::Pin(*view._loadingMessageLabel, {0.5f, 0}, {0, 400}, {960, 130});
  view._loadingBar = &LoadingBarView::Create(view.GetTransform());
  theme::Pin(*view._loadingBar, {0.5f, 0}, {0, 280}, {900, 64});
  view._progressLabel = &theme::CreateText(view, "", theme::Plain(theme::Pale, 38));
  theme::Pin(*view._progressLabel, {0.5f, 0}, {0, 200}, {960, 60});
  view._version = &theme::CreateText(view, "", theme::Plain(theme::Pale, 28));
  theme::Pin(*view._version, {0.5f, 0}, {0, 100}, {960, 44});
  view._playerId = &theme::CreateText(view, "", theme::Plain(theme::Pale, 28));
  theme::Pin(*view._playerId, {0.5f, 0}, {0, 58}, {1040, 44});
  view.ShowPlayerId();
  foundation::PlayerProfile::PlayerIdChanged.Add<&LoadingView::ShowPlayerId>(&view);
  return view;
}

void LoadingView::ShowPlayerId() {
  const std::string id = foundation::PlayerProfile::PlayerId();
  _playerId->SetText(
      id.empty() ? "" : Localizer::Localize("profile_player_id", {foundation::GetShortId(id)}).Text);
}

// An evening on the centre court.
void LoadingView::Paint(const LoadingBackground& look) {
  core::Transform& ground = *_background;
  for (core::Transform& part : ground.Children()) {
    part.GetObject().SetActive(false);
    part.GetObject().Destroy();
  }
  const auto box = [&](const Surface& surface, Vector2 at, Vector2 size) {
    theme::Place(theme::CreatePanel(ground, size, surface), at, size);
  };
  const auto plain = [](core::Color above, core::Color below) { return Surface(Fill(above, below)); };
  constexpr float wide = 1800;
  const auto light = [&](std::string_view icon, float size, float alpha) {
    theme::Place(theme::CreateIcon(ground, icon), {0, 120}, {size, size}).color =
        core::Color::White.WithAlpha(alpha);
  };
  box(plain(look.Sky, look.Horizon), {0, 700}, {wide, 1700});
  light("rays", 2800, 0.25f);
  // The stand, full of people.
  constexpr int rows = 7, seats = 27;
  constexpr core::Color shirts[] = {theme::Rgb(0xFFC94A), theme::Rgb(0xFF7B7B), theme::Rgb(0x9BEF2F),
                                    theme::Rgb(0xBFD2F5), theme::Rgb(0x7CC8FF)};
  box(plain(theme::Rgb(0x4458B0), theme::Rgb(0x222E6E)).Round(300, 0), {0, 60}, {wide, 560});
  for (int row = 0; row < rows; ++row)
    for (int seat = 0; seat < seats; ++seat) {
      const core::Color& shirt = shirts[(row * 7 + seat * 3 + seat / 4) % std::size(shirts)];
      box(Surface(Fill(core::Color{shirt.r, shirt.g, shirt.b, 0.75f}), 12),
          {(float(seat) - seats / 2 + (row % 2 ? 0.5f : 0)) * 46, 240 - float(row) * 52}, {24, 24});
    }
  box(plain(theme::Rgb(0x123E95), theme::Rgb(0x0C2C70)), {0, -180}, {wide, 110});
  // The court, seen from its baseline.
  const auto darker = [](core::Color color) { return core::Lerp(color, theme::Night, 0.55f); };
  box(plain(look.Surround, darker(look.Surround)), {0, -820}, {wide, 1180});
  box(plain(look.Court, darker(look.Court)).Slant(420, -420), {0, -800}, {1230, 1140});
  const Surface line = plain(core::Color::White, core::Color::White);
  box(Surface(line).Slant(420, 420), {-610, -800}, {14, 1140});
  box(Surface(line).Slant(-420, -420), {610, -800}, {14, 1140});
  box(line, {0, -235}, {810, 8});
  light("glow", 1300, 0.6f);
  Image& star = theme::CreateIcon(ground, look.Portrait, 760);
  theme::Place(star, {0, 60}, {760, 760});
  // Behind the net.
  constexpr core::Color mesh = theme::Rgb(0x0A2358, 0.62f), thread = theme::Rgb(0xFFFFFF, 0.22f);
  box(plain(mesh, mesh), {0, -426}, {wide, 220});
  for (int i = -15; i <= 15; ++i) box(plain(thread, thread), {float(i) * 40, -426}, {3, 220});
  for (int i = 0; i < 5; ++i) box(plain(thread, thread), {0, -356 - float(i) * 40}, {wide, 3});
  box(line, {0, -316}, {wide, 40});
}

void LoadingView::ApplyCustomizationBundle(assets::AssetBundleWrapper& bundle) {
  if (std::shared_ptr<const LoadingBackground> look; bundle.TryLoadAsset("Background", look))
    Paint(*look);
  else
    platform::ObservabilityToolsWrapper::LogEvent("Unable to load customization for LoadingView");
}

void LoadingView::ToggleUI(bool enable) {
  for (const core::Behaviour* part : std::initializer_list<const core::Behaviour*>{
           _loadingBar.Get(), _loadingMessageLabel.Get(), _progressLabel.Get()})
    part->GetObject().SetActive(enable);
}

void LoadingView::SetupVersion(const std::string& version) { _version->SetText(version); }
void LoadingView::SetupProgressMessage(const std::string& message) { _progressLabel->SetText(message); }
void LoadingView::SetupLoadingMessage(const LocalizedString& message) {
  Localizer::ApplyLocalization(_loadingMessageLabel.Get(), message);
}
void LoadingView::Update() {
  if (Progress) _loadingBar->SetValue(Progress->LoadProgress());
}
void LoadingView::ForceCompletion(std::function<void()> callback, float seconds) {
  _loadingBar->ForceCompletion(std::move(callback), seconds);
}

// The controller

LoadingViewController::LoadingViewController(
    std::shared_ptr<assets::IAssetBundleLibrary> assetBundleLibrary,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : ViewControllerImplementation(LoadingView::Create()),
      _assetBundleLibrary(std::move(assetBundleLibrary)),
      _configuration(std::move(configuration)),
      _progress([] {
        const configuration::LoadProgressConfiguration progress(
            configuration::LoadingScreenTest::ExistentLoadingBarWithNewCalibration);
        return std::make_shared<SmoothProgress>("SmoothProgress", progress.MinCurrentProgress,
                                                progress.MaxAuxProgress);
      }()) {
  TView().ToggleUI(false);
  TView().Progress = _progress;
}

void LoadingViewController::SetupLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) {
  _progress->Progress = std::move(loadProgress);
}

void LoadingViewController::ForceCompletion(std::function<void()> callback) {
  const configuration::RemoteConfiguration usual;
  const auto& remote = _configuration ? _configuration->RemoteConfiguration() : usual;
  TView().ForceCompletion(std::move(callback), remote.LoadingForceCompletionTime);
}

void LoadingViewController::Present() {
  _isPresented = true;
  TView().SetupVersion(assets::ClientDetails(_assetBundleLibrary).FormattedVersionAndBuildNumber());
  ChangeLoadingMessage().Forget();
  LoadBackground().Forget();
}

core::Task<> LoadingViewController::ChangeLoadingMessage() {
  constexpr double seconds = 2.5;
  std::vector<LocalizedString> messages;
  while (true) {
    const std::string key = "loading_message_" + std::to_string(messages.size() + 1);
    const LocalizedString message = Localizer::Localize(key);
    if (message.Text == key) break;  // that was the last one
    messages.push_back(message);
  }
  if (messages.empty()) co_return;
  for (size_t i = size_t(core::SharedRandom::Range(0, int32_t(messages.size()))); _isPresented; ++i) {
    TView().SetupLoadingMessage(messages[i % messages.size()]);
    co_await core::RealDelay(seconds);
  }
}

// One that must be downloaded shows at a later start.
core::Task<> LoadingViewController::LoadBackground() {
  const auto library = _assetBundleLibrary;
  std::shared_ptr<assets::AssetBundleWrapper> bundle;
  if (library && library->LoadedEssentials()) {
    const assets::BundleTask load = library->LoadAssetBundle(kBundle, assets::BundleLoadIntent::ByDemand);
    if (library->WillNeedDownload(kBundle))
      bundle = library->BundleLoadingScreenFallbackAssets();
    else
      bundle = co_await load;
  }
  if (bundle) TView().ApplyCustomizationBundle(*bundle);
  TView().ToggleUI(true);
}

}  // namespace ui
