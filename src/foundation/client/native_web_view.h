#pragma once

#include "engine/core/color.h"
#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/core/scene_object.h"
#include "engine/device/address_opener.h"

namespace foundation {

// A message from a page to the game: an address with one of the game's own schemes.
struct WebViewMessage {
  std::string RawMessage, Scheme, Path;
  core::OrderedMap<std::string, std::string> Args;  // a repeated one has all its values, joined with commas

  static std::optional<WebViewMessage> Parse(const std::string& url);
};

// The system's component that shows web pages over the game, in the rectangle of a host object.
class INativeWebView : public core::Object {
 public:
  struct Settings {
    core::Ref<core::SceneObject> host;
    std::vector<std::string> schemes;  // addresses with these are messages to the game
    bool spinner = false, bounces = false, zooms = false, horizontalScrollbar = false,
         verticalScrollbar = false, externalLinks = false, backButton = false, hearsBackKey = true;
    core::Color background = core::Color::Clear;
    int32_t alpha = 1;
  };

  core::Event<const std::string&> PageStarted;
  core::Event<int32_t, const std::string&> PageFinished;       // status, address
  core::Event<int32_t, const std::string&> PageErrorReceived;  // code, message
  core::Event<const WebViewMessage&> MessageReceived;
  core::Event<int32_t> KeyCodeReceived;
  core::Event<> ShouldClose;

  virtual void Load(const std::string& url) = 0;
  virtual void LoadHtml(const std::string& html) = 0;
  virtual void CleanCache() = 0;
  virtual void Show(bool fade, float duration) = 0;
  virtual void Hide(bool fade, float duration) = 0;
  virtual std::string Url() const = 0;
  virtual bool CanGoBack() const = 0;
  virtual void GoBack() = 0;
  virtual void EvaluateJavaScript(const std::string& script,
                                  std::function<void(const std::string& resultCode)> onDone) = 0;
};

// Fetches pages and reports the results, but displays nothing. Only stores the page and the scripts that it
// is given.
class PageFetcher : public INativeWebView {
 public:
  explicit PageFetcher(Settings settings) : settings(std::move(settings)) {}
  const Settings settings;
  std::function<void(const std::string& url)> OpenInBrowser = [](const std::string& url) {
    device::MakeAddressOpener()->Open(url);
  };
  std::vector<std::string> Scripts;
  std::string Html;
  bool IsShown = false;

  void Follow(const std::string& link);                 // `link` may be a message or the next page
  std::string Complete(const std::string& link) const;  // turns a relative link on the page into a full one

  void Load(const std::string& url) override;  // also takes "file://…", which pages can't link to
  void LoadHtml(const std::string& html) override { ShowPage(Html = html); }
  void CleanCache() override {}
  void Show(bool, float) override { IsShown = true; }
  void Hide(bool, float) override { IsShown = false; }
  std::string Url() const override { return _history.empty() ? "" : _history.back(); }
  bool CanGoBack() const override { return _history.size() > 1; }
  void GoBack() override;
  void EvaluateJavaScript(const std::string& script, std::function<void(const std::string&)> onDone) override;

 protected:
  virtual void ShowPage(const std::string& /*html*/) {}
  virtual void ShowFile(const std::filesystem::path& file);  // and reports the result

 private:
  void Fetch();
  std::vector<std::string> _history;
};

}  // namespace foundation
