/*
 * Shows a loading screen whose bar only moves forward. The controller owns a SmoothProgress, which
 * the view polls in every Update and passes to the bar, and the bar turns each increase into an
 * animation. Present starts two independent tasks: one cycles through hints, the other looks for a
 * replacement picture and then reveals the bar and texts. ForceCompletion ends the normal
 * progress, runs the bar to its end and calls back. The picture and the latest view are kept in
 * static variables, so that a later screen can load faster and continue where the last one stood.
 */
#include "ui/screens/common/loading_screen.h"

#include "assets/bundles/client_details.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/format.h"
#include "engine/core/shared_random.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "foundation/modules/player_profile.h"
#include "foundation/values/string_extensions.h"
#include "metagame/caches/view_navigation_cache.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;

struct LoadingBackground {
  // This default is what Create paints, before any bundle has been asked for another picture.
  std::string Picture = "loading_screen.jpg";  // in content/pictures, 1500 x 2200 pixels
};

}  // namespace ui

FIELDS(ui::LoadingBackground, {"Picture", &R::Picture})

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

void LoadingBarView::Show(float value) {
  _bar->value = value;
  _label->SetText(std::to_string(int(std::min(value, 1.f) * 100)) + "%");
}

core::Tween& LoadingBarView::MoveTo(float value, float seconds) {
  // Two movements at once would both write to the bar, so the old one ends first. The new one
  // starts from the value on display, not from the old target, and the bar doesn't jump.
  if (_movement) _movement->Kill();
  const float from = _bar->value;
  core::Tween& movement = core::Tween::Run(
      *this, seconds, [this, from, value](float progress) { Show(core::Lerp(from, value, progress)); });
  movement.InRealTime();
  _movement = &movement;
  return movement;
}

// Update passes the same value again and again. Without the comparison, each call would restart
// the movement of 1.5 seconds. `_lastValue` is the target and not what the bar shows: after 0.4,
// both 0.4 and 0.3 are ignored, even while the bar is still on its way.
void LoadingBarView::SetValue(float value) {
  constexpr float least = 1e-6f, seconds = 1.5f;
  if (_forceCompletion || value < _lastValue + least) return;
  MoveTo(value, seconds).Eased(core::Ease::OutExpo);
  _lastValue = value;
}

// Takes over what the other bar shows, not its target. If it shows 0.4 on its way to 0.7, this one
// starts at 0.4 and ignores lower values.
void LoadingBarView::ContinueFrom(const LoadingBarView& other) { Show(_lastValue = other._bar->value); }

void LoadingBarView::ForceCompletion(std::function<void()> callback, float seconds) {
  // From here on SetValue does nothing, so a late report of progress can't replace this movement,
  // whose end triggers the callback.
  _forceCompletion = true;
  MoveTo(1.01f, seconds).Eased(core::Ease::Linear).OnEnd(std::move(callback));
}

// The view

LoadingView& LoadingView::Create() {
  constexpr float depth = 8;
  auto& view = Canvas::Create("LoadingView", depth).GetObject().Add<LoadingView>();
  // In wide windows, the picture's sides fade into the ground beside it.
  theme::CreateBackground(view, Surface({theme::Navy, theme::Night}));
  view._background = &theme::CreatePanel(view, {}, Surface(core::Color::Clear));
  const core::Color white = core::Color::White, clear = white.WithAlpha(0);
  view._background->SetFill(Fill({{0, clear}, {0.11f, white}, {0.89f, white}, {1, clear}}, 90));
  // Gives the screen its usual picture at once. A bundle can only replace it later.
  view.Paint({});
  view.FitBackground();
  Canvas::ScreenChanged.Add<&LoadingView::FitBackground>(&view);
  theme::Pin(theme::CreateText(view, "COURTFALL", theme::GoldTitle(190)), {0.5f, 1}, {0, -330}, {1000, 240});
  view._loadingMessageLabel = &theme::CreateText(view, "", theme::Strong(core::Color::White, 46).Wrapped());
  theme::Pin(*view._loadingMessageLabel, {0.5f, 0}, {0, 400}, {960, 130}).GetObject().name = "Hint";
  view._loadingBar = &LoadingBarView::Create(view.GetTransform());
  theme::Pin(*view._loadingBar, {0.5f, 0}, {0, 280}, {900, 64});
  view._progressLabel = &theme::CreateText(view, "", theme::Plain(theme::Pale, 38));
  theme::Pin(*view._progressLabel, {0.5f, 0}, {0, 200}, {960, 60});
  view._version = &theme::CreateText(view, "", theme::Plain(theme::Pale, 28));
  theme::Pin(*view._version, {0.5f, 0}, {0, 100}, {960, 44});
  view._playerId = &theme::CreateText(view, "", theme::Plain(theme::Pale, 28));
  theme::Pin(*view._playerId, {0.5f, 0}, {0, 58}, {1040, 44});
  // The ID may be unknown at this point or change later, so it is shown now and again at each
  // change.
  view.ShowPlayerId();
  foundation::PlayerProfile::PlayerIdChanged.Add<&LoadingView::ShowPlayerId>(&view);
  // At the start, a match's loading screen may cover the game's own. For the player both are one.
  static core::Ref<LoadingView> last;
  if (last && last->GetObject().IsActive() && !last->GetObject().IsLeaving())
    view._loadingBar->ContinueFrom(*last->_loadingBar);
  // Set only after the check above, or the view would continue from itself.
  last = &view;
  return view;
}

// The picture reaches the upper edge of very tall screens, too.
void LoadingView::FitBackground() {
  constexpr Vector2 size{1950, 2860};
  constexpr float usual = -210;
  // The picture is 2860 units high and usually sits 210 below the centre. On a canvas of 2600
  // units its upper edge would then be 80 short of the top, so the offset becomes (2600 - 2860) /
  // 2 = -130. Up to a height of 2440, the usual offset suffices.
  theme::Place(*_background, {0, std::max(usual, (Canvas::ScreenSize().y - size.y) / 2)}, size);
}

void LoadingView::ShowPlayerId() {
  const std::string id = foundation::PlayerProfile::PlayerId();
  // An empty ID gives an empty line instead of a label without a number.
  _playerId->SetText(
      id.empty() ? "" : Localizer::Localize("profile_player_id", {foundation::GetShortId(id)}).Text);
}

void LoadingView::Paint(const LoadingBackground& look) {
  // The name can come from a bundle and is appended to the pictures folder, so anything but a
  // plain file name throws.
  if (!core::IsPlainFileName(look.Picture))
    throw core::Format("LoadingBackground: \"" + look.Picture + "\" is no file name");
  // The picture is kept, because it is needed before every match, and takes longer to decode than the rest of
  // the screen takes to build.
  static std::shared_ptr<render::Texture> last;
  const auto file = core::Folders::Content() / "pictures" / look.Picture;
  // One texture is kept, and compared by its full path. A different picture replaces it.
  if (!last || last->name != file) last = render::Texture::Load(file);
  _background->texture = last;
}

// If the bundle has no usable "Background", the current picture stays and the failure is only
// logged.
void LoadingView::ApplyCustomizationBundle(assets::AssetBundleWrapper& bundle) {
  if (std::shared_ptr<const LoadingBackground> look; bundle.TryLoadAsset("Background", look))
    Paint(*look);
  else
    platform::ObservabilityToolsWrapper::LogEvent("Unable to load customization for LoadingView");
}

// Covers just the bar, the hint and the progress text. The background, version and player ID stay
// visible.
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
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
    std::optional<configuration::LoadingScreenTest> test,
    std::shared_ptr<metagame::IMetagameViewNavigationCache> navigation)
    : ViewControllerImplementation(LoadingView::Create()),
      _assetBundleLibrary(std::move(assetBundleLibrary)),
      _configuration(std::move(configuration)),
      _navigation(std::move(navigation)),
      _progress([test] {
        // Both limits come from the same configuration, which depends on the test and is needed
        // only while SmoothProgress is made.
        const configuration::LoadProgressConfiguration progress(test);
        return std::make_shared<SmoothProgress>("SmoothProgress", progress.MinCurrentProgress,
                                                progress.MaxAuxProgress);
      }()),
      _secondsToChangeMessage(
          test == configuration::LoadingScreenTest::ExistentLoadingBarWithNewCalibration ? 2.5 : 5) {
  // Hidden until LoadBackground has settled which picture to show.
  TView().ToggleUI(false);
  // The view and the controller share this object, so the view can poll it before
  // SetupLoadProgress has supplied a source.
  TView().Progress = _progress;
}

void LoadingViewController::SetupLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) {
  // Replaces only the source inside the shared object. The view keeps polling the same
  // SmoothProgress.
  _progress->Progress = std::move(loadProgress);
}

void LoadingViewController::ForceCompletion(std::function<void()> callback) {
  // Supplies the default duration if there is no configuration. It must outlive the reference
  // below.
  const configuration::RemoteConfiguration usual;
  const auto& remote = _configuration ? _configuration->RemoteConfiguration() : usual;
  TView().ForceCompletion(std::move(callback), remote.LoadingForceCompletionTime);
}

void LoadingViewController::Present() {
  // Must come before ChangeLoadingMessage, whose loop would otherwise end before the first hint.
  _isPresented = true;
  if (_navigation) _navigation->RegisterVisitedView(TView().GetObject().name);
  TView().SetupVersion(assets::ClientDetails(_assetBundleLibrary).FormattedVersionAndBuildNumber());
  ChangeLoadingMessage().Forget();
  LoadBackground().Forget();
}

// Collects the hints "loading_message_1", "loading_message_2" and so on, up to the first missing
// number, so a gap hides all later ones. Then it shows them in turn from a random start: with
// three hints and a start at index 2, the order is 2, 0, 1, 2.
core::Task<> LoadingViewController::ChangeLoadingMessage() {
  std::vector<LocalizedString> messages;
  while (true) {
    const std::string key = "loading_message_" + std::to_string(messages.size() + 1);
    const LocalizedString message = Localizer::Localize(key);
    // Localize returns the key itself if it has no text for it.
    if (message.Text == key) break;  // there are no more messages
    messages.push_back(message);
  }
  if (messages.empty()) co_return;
  for (size_t i = size_t(core::SharedRandom::Range(0, int32_t(messages.size()))); _isPresented; ++i) {
    TView().SetupLoadingMessage(messages[i % messages.size()]);
    co_await core::RealDelay(_secondsToChangeMessage);
  }
}

// A picture that must be downloaded is shown only at a later start.
core::Task<> LoadingViewController::LoadBackground() {
  // This copy keeps the library alive while the coroutine waits for the bundle.
  const auto library = _assetBundleLibrary;
  std::shared_ptr<assets::AssetBundleWrapper> bundle;
  if (library && library->LoadedEssentials()) {
    // Started before the check for a download and not awaited in that case, so the fallback can be
    // used at once while the download goes on.
    const assets::BundleTask load = library->LoadAssetBundle(kBundle, assets::BundleLoadIntent::ByDemand);
    if (library->HasBundleDefinition(kBundle) && library->WillNeedDownload(kBundle))
      bundle = library->BundleLoadingScreenFallbackAssets();
    else
      bundle = co_await load;
  }
  if (bundle) TView().ApplyCustomizationBundle(*bundle);
  // Reached with or without a bundle, so the bar also appears when the usual picture stays.
  TView().ToggleUI(true);
}

}  // namespace ui
