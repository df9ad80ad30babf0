#include "platform/pages/native_view_controller.h"

#include "engine/core/files.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "platform/pages/dom_parser.h"
#include "platform/pages/picture_loading.h"

namespace platform {

template <class Visit>
static void ForEachObject(const std::list<ObjectConfig>& objects, const Visit& visit) {
  for (const ObjectConfig& object : objects) {
    visit(object);
    ForEachObject(object.Objects, visit);
  }
}

NativeViewController::NativeViewController(PageLooks looks) : _looks(std::move(looks)) {
  _keys.KeepsKeys = true;
  _keys.EscapeKeyUp = [this] { OnExternalCloseCalled(); };
}

void NativeViewController::Load(const std::filesystem::path& page) {
  if (_isLoading) return OnPageFailedToLoad("webview is loading");
  if (page.empty()) return OnPageFailedToLoad("empty-url");
  LoadPage(page).Forget();
}

core::Task<> NativeViewController::LoadPage(std::filesystem::path page) {
  _isLoading = true;
  const uint32_t attempt = ++_attempt;
  std::string failure;
  try {
    const auto html = core::ReadFile(page);
    if (!html) throw core::InvalidOperation("there is no page " + page.filename().string());
    const CssCanvas view{render::Screen::Width(), render::Screen::Height()};
    const auto tree =
        DomParser(view).GenerateCssTree(*html, view.Height < view.Width ? "landscape" : "portrait");
    const std::list<ObjectConfig> objects = CreateObjectConfigs(*tree, view);
    CheckFonts(objects);

    std::set<std::string> locations;
    ForEachObject(objects, [&](const ObjectConfig& object) {
      if (object.Image) locations.insert(object.Image->Location);
    });
    std::vector<core::Task<Frames>> loads;
    for (const std::string& location : locations) loads.push_back(LoadPicture(location, page.parent_path()));
    std::vector<Frames> loaded = co_await core::WhenAll(std::move(loads));
    if (attempt != _attempt) co_return;  // nobody wants it any more

    PagePictures pictures;
    for (size_t i = 0; const std::string& location : locations) pictures[location] = std::move(loaded[i++]);
    const auto onClick = [self = core::Ref<NativeViewController>(this)](const std::string& link) {
      if (self) self->OnClick(link);
    };
    NativePopupRenderer renderer(_looks, pictures, onClick);
    renderer.Countdown = Countdown;
    core::SceneObject* const popup = objects.empty() ? nullptr : &renderer.RenderPopup(objects, view);
    Dispose();
    _popup = popup;
    _offerButtons = std::move(renderer.OfferButtons);
  } catch (const std::exception& error) {
    if (attempt != _attempt) co_return;
    failure = error.what();
    logging::Error("The page {page} can't be shown: {reason}", {page.string(), failure});
  }
  _isLoading = false;
  failure.empty() ? OnPageLoaded() : OnPageFailedToLoad(failure);
}

void NativeViewController::CheckFonts(const std::list<ObjectConfig>& objects) const {
  if (_looks.Fonts.contains("default")) return;
  ForEachObject(objects, [&](const ObjectConfig& object) {
    if (object.Label && !_looks.Fonts.contains(object.Label->Font.Family))
      throw core::InvalidOperation("missing-font-" + object.Label->Font.Family);
  });
}

core::Task<NativeViewController::Frames> NativeViewController::LoadPicture(std::string location,
                                                                           std::filesystem::path folder) {
  const auto loading = LoadPictureFile(location, std::move(folder));
  std::string file = co_await loading;
  const auto decoding = DecodePicture(_workers, std::move(file), location);
  co_return co_await decoding;
}

void NativeViewController::Show() {
  if (!_popup) return;
  _popup->SetActive(true);
  // Before the screens behind it hear of the key.
  _keysStep = core::Frame::Add(core::Phase::Input, "page's keys", [this] { _keys.Update(); });
}

void NativeViewController::Hide() {
  _keysStep = {};
  if (_popup) _popup->SetActive(false);
}

void NativeViewController::Dispose() {
  ++_attempt;
  _isLoading = false;
  Hide();
  if (_popup) _popup->Destroy();
  _popup = nullptr;
  _offerButtons.clear();
}

bool NativeViewController::EnableOffer(int32_t offerIndex, int32_t) {
  for (const auto& [number, button] : _offerButtons)
    if (button) button->SetInteractable(number == offerIndex);
  return true;
}

void NativeViewController::OnClick(const std::string& link) {
  const auto message = foundation::WebViewMessage::Parse(link);
  OnMessageReceived(message.value_or(foundation::WebViewMessage{link, {}, {}, {}}));
}

}  // namespace platform
