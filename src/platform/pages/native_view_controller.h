#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "foundation/client/key_input_handler.h"
#include "platform/pages/i_web_view_controller.h"
#include "platform/pages/native_popup_renderer.h"

namespace platform {

// Draws pages with the game's own UI, without a web view.
class NativeViewController final : public IWebViewController {
 public:
  explicit NativeViewController(PageLooks looks);
  ~NativeViewController() override { Dispose(); }

  core::Event<const std::string& /*popupId*/> OnShow;
  core::Event<> OnHide, OnWebViewDisposed;

  std::string_view Name() const override { return "NativeViewController"; }

  void Load(const std::filesystem::path& page) override;
  void LoadHTMLString(std::string html, std::filesystem::path folder = {});  // `folder` has the pictures
  void Show() override;
  void Hide() override;
  void Dispose() override;

  bool IsLoading() const override { return _isLoading; }
  bool IsInitialized() const override { return bool(_popup); }
  bool IsVisible() const override { return _popup && _popup->IsActiveSelf(); }

  bool InsertOfferAction(int32_t) override { return true; }  // offer buttons work without it
  bool EnableOffer(int32_t offerIndex, int32_t numberOffers) override;

  // These apply from the next page on.
  void AddFont(const std::string& family, ui::Font& font) { _looks.Fonts[family] = &font; }
  void RegisterRenderer(const std::string& key, PageLooks::CustomRenderer renderer) {
    _looks.CustomRenderers[key] = std::move(renderer);
  }
  void UnregisterRenderer(const std::string& key) { _looks.CustomRenderers.erase(key); }

  // How long the last page took: ThreadTime to load and unpack its pictures, MainThreadTime for all else.
  std::chrono::duration<double> ThreadTime() const { return _threadTime; }
  std::chrono::duration<double> MainThreadTime() const { return _mainThreadTime; }

 private:
  using Frames = PagePictures::mapped_type;
  core::Task<> LoadPage(std::optional<std::string> html, std::filesystem::path page);
  // `kept` is the file in which a picture from the web is stored; may be empty.
  core::Task<Frames> LoadPicture(std::string location, std::filesystem::path folder,
                                 std::filesystem::path kept);
  void CheckFonts(const std::list<ObjectConfig>& objects) const;
  void OnClick(const std::string& link);
  void DestroyPopup();

  PageLooks _looks;
  core::Workers _workers;  // unpack pictures
  core::Ref<core::SceneObject> _popup;
  std::string _popupId;  // the popup that the page belongs to
  std::chrono::duration<double> _threadTime{0}, _mainThreadTime{0};
  std::map<int32_t, core::Ref<ui::Button>> _offerButtons;
  bool _isLoading = false;
  uint32_t _attempt = 0;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
};

}  // namespace platform
