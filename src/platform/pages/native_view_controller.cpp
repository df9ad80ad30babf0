/*
 * Loads a page from HTML and swaps it in for the previous popup. Load and LoadHTMLString both
 * start LoadPage, which parses the page, loads its pictures together, draws it with a
 * NativePopupRenderer and ends in OnPageLoaded or OnPageFailedToLoad. The new popup stays hidden
 * until Show. One page loads at a time. Dispose raises `_attempt`, by which a LoadPage that is
 * still waiting for pictures learns that its page is no longer wanted.
 */
#include "platform/pages/native_view_controller.h"

#include "engine/core/files.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/http/web_address.h"
#include "engine/render/screen.h"
#include "platform/pages/dom_parser.h"
#include "platform/pages/picture_loading.h"

namespace platform {

// Visits an object before the objects inside it.
template <class Visit>
static void ForEachObject(const std::list<ObjectConfig>& objects, const Visit& visit) {
  for (const ObjectConfig& object : objects) {
    visit(object);
    ForEachObject(object.Objects, visit);
  }
}

NativeViewController::NativeViewController(PageLooks looks) : _looks(std::move(looks)) {
  _keys.ConsumesKeys = true;
  // The handler runs while `_keysStep` updates `_keys`, which is from Show until Hide or the
  // popup's end.
  _keys.EscapeKeyUp = [this] { OnExternalCloseCalled(); };
}

void NativeViewController::Load(const std::filesystem::path& page) {
  // Refuses the new page and leaves the one that is loading undisturbed.
  if (_isLoading) return OnPageFailedToLoad("webview is loading");
  if (page.empty()) return OnPageFailedToLoad("empty-url");
  // A file that can't be read arrives in LoadPage as an empty optional, so it is reported like any
  // other failure there.
  LoadPage(core::ReadFile(page), page).Forget();
}

void NativeViewController::LoadHTMLString(std::string html, std::filesystem::path folder) {
  if (_isLoading) return OnPageFailedToLoad("webview is loading");
  // The file needn't exist. Its name gives LoadPage the folder to use, and with an empty `folder`
  // the parent path is empty too, so no web pictures are kept.
  LoadPage(std::move(html), folder / "index.html").Forget();
}

core::Task<> NativeViewController::LoadPage(std::optional<std::string> html, std::filesystem::path page) {
  using Clock = std::chrono::steady_clock;
  const core::Ref<NativeViewController> self = this;
  const Clock::time_point start = Clock::now();
  _isLoading = true;
  const uint32_t attempt = ++_attempt;
  // Copied at the start, because PopupId may change while the pictures load.
  const std::string popupId = PopupId;
  std::string failure;
  try {
    if (!html) throw core::InvalidOperation("there is no page " + page.filename().string());
    // In a window of 1920 by 1080, the third member of the view is min(1920, 810) = 810. On a
    // screen of 1080 by 1920 it is the full 1080.
    const int32_t width = render::Screen::Width(), height = render::Screen::Height();
    // Most pages are made for upright screens. In a wide window they are as large as on a tablet of its height.
    const CssCanvas view{width, height, std::min(width, height * 3 / 4)};
    const auto tree =
        DomParser(view).GenerateCssTree(*html, view.Height < view.Width ? "landscape" : "portrait");
    const std::list<ObjectConfig> objects = CreateObjectConfigs(*tree, view);
    // Comes before the pictures, so a page with a missing font fails without loading any.
    CheckFonts(objects);

    // A set, so a picture that is used several times is loaded once.
    std::set<std::string> locations;
    ForEachObject(objects, [&](const ObjectConfig& object) {
      if (object.Image) locations.insert(object.Image->Location);
    });
    // Pictures from the web are kept beside the page, unless the page or another picture has the same name.
    const std::filesystem::path folder = page.parent_path();
    // Counts the uses of each file name. If the page has a picture a.png of its own and one from
    // the web is called a.png as well, the count is 2 and the web picture isn't kept.
    std::multiset<std::string> names{page.filename()};
    for (const std::string& location : locations)
      names.insert(http::IsWebAddress(location) ? NameOfWebPicture(location) : location);
    std::vector<core::Task<Frames>> loads;
    for (const std::string& location : locations) {
      const std::string name = NameOfWebPicture(location);
      const bool isKept = !folder.empty() && !name.empty() && names.count(name) == 1;
      loads.push_back(LoadPicture(location, folder, isKept ? folder / name : ""));
    }
    const Clock::time_point waiting = Clock::now();
    // The results come in the order of `loads`, which is that of `locations`. The loop that fills
    // `pictures` relies on it.
    std::vector<Frames> loaded = co_await core::WhenAll(std::move(loads));
    if (attempt != _attempt) co_return;  // the page is no longer wanted
    const Clock::time_point isHere = Clock::now();

    // The old popup stays until the new pictures are here. A handler of OnWebViewDisposed may
    // dispose or destroy this controller, hence the second check.
    if (_popup) {
      DestroyPopup();
      OnWebViewDisposed();
      if (!self || attempt != _attempt) co_return;
    }
    PagePictures pictures;
    for (size_t i = 0; const std::string& location : locations) pictures[location] = std::move(loaded[i++]);
    const auto onClick = [self](const std::string& link) {
      if (self) self->OnClick(link);
    };
    // The renderer and the pictures end with this block. The countdown must go in before
    // RenderPopup, and the offer buttons are taken out after it.
    NativePopupRenderer renderer(_looks, pictures, onClick);
    renderer.Countdown = Countdown;
    // A page without objects loads successfully but leaves no popup, so Show does nothing.
    _popup = objects.empty() ? nullptr : &renderer.RenderPopup(objects, view);
    _popupId = popupId;
    _offerButtons = std::move(renderer.OfferButtons);
    _threadTime = isHere - waiting;
    // If 2 s of 3 s went into waiting for pictures, 1 s is counted for the main thread.
    _mainThreadTime = Clock::now() - start - _threadTime;
  } catch (const std::exception& error) {
    // A page that was given up reports no failure either.
    if (attempt != _attempt) co_return;
    failure = error.what();
    logging::Error("The page {page} can't be shown: {reason}", {page.string(), failure});
  }
  // Reset before the events, so that their handlers can load the next page at once.
  _isLoading = false;
  failure.empty() ? OnPageLoaded() : OnPageFailedToLoad(failure);
}

void NativeViewController::CheckFonts(const std::list<ObjectConfig>& objects) const {
  // With a default font, each family has a replacement. Without one, a label in an unknown family
  // fails the whole page, since LoadPage catches the exception and reports its text. Timers are
  // exempt.
  if (_looks.Fonts.contains("default")) return;
  ForEachObject(objects, [&](const ObjectConfig& object) {
    if (object.Label && !object.Label->Timer && !_looks.Fonts.contains(object.Label->Font.Family))
      throw core::InvalidOperation("missing-font-" + object.Label->Font.Family);
  });
}

// Tries the kept copy first and falls back to the picture's own location.
core::Task<NativeViewController::Frames> NativeViewController::LoadPicture(std::string location,
                                                                           std::filesystem::path folder,
                                                                           std::filesystem::path kept) {
  if (std::optional<std::string> known = kept.empty() ? std::nullopt : core::ReadFile(kept)) {
    try {
      const auto decoding = DecodePicture(_workers, std::move(*known), location);
      co_return co_await decoding;
    } catch (const core::Error&) {
      kept.clear();  // not a picture: the page's own file of this name, which stays
    }
  }
  const auto loading = LoadPictureFile(location, std::move(folder));
  const std::string file = co_await loading;
  const auto decoding = DecodePicture(_workers, file, location);
  Frames frames = co_await decoding;
  // Keeps the file after it has been decoded, so a broken download is never stored. If storing
  // fails, the picture is still used and is loaded again next time.
  if (!kept.empty()) try {
      core::ReplaceFile(kept, file);
    } catch (const core::Error& error) {
      logging::Warning("The picture {picture} can't be kept: {reason}", {location, error.what()});
    }
  co_return frames;
}

void NativeViewController::Show() {
  if (!_popup) return;
  _popup->SetActive(true);
  // Handles keys before the screens behind the page do.
  _keysStep = core::Frame::Add(core::Phase::Input, "page's keys", [this] { _keys.Update(); });
  // Passes the id from the time the page began to load, not the current PopupId.
  OnShow(_popupId);
}

void NativeViewController::Hide() {
  if (!_popup) return;
  _keysStep = {};
  _popup->SetActive(false);
  OnHide();
}

void NativeViewController::Dispose() {
  // Makes a waiting LoadPage give up. That one returns before it resets `_isLoading`, so it is
  // reset here.
  ++_attempt;
  _isLoading = false;
  DestroyPopup();
  OnWebViewDisposed();
}

void NativeViewController::DestroyPopup() {
  _keysStep = {};
  if (_popup) _popup->Destroy();
  _popup = nullptr;
  _offerButtons.clear();
}

bool NativeViewController::EnableOffer(int32_t offerIndex, int32_t) {
  // Leaves one offer's button usable and switches off the others. A number that no button has
  // switches off all of them. Buttons that no longer exist are skipped.
  for (const auto& [number, button] : _offerButtons)
    if (button) button->SetInteractable(number == offerIndex);
  return true;
}

void NativeViewController::OnClick(const std::string& link) {
  using foundation::WebViewMessage;
  // A link that can't be parsed still becomes a message, made from the link itself, so listeners
  // hear of the click.
  WebViewMessage message = WebViewMessage::Parse(link).value_or(WebViewMessage{link, {}, {}, {}});
  // The slash is dropped if it is the path's only one and ends it: "buyoffer/" becomes "buyoffer",
  // while "a/b/" stays. A link that itself ends with a slash keeps it.
  std::string& path = message.Path;
  // popuptool://buyoffer/?offerIndex=2 means popuptool://buyoffer?offerIndex=2.
  if (!link.ends_with('/') && path.ends_with('/') && path.find('/') == path.size() - 1) path.pop_back();
  OnMessageReceived(message);
}

}  // namespace platform
