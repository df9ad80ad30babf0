#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "foundation/client/key_input_handler.h"
#include "platform/pages/i_web_view_controller.h"
#include "platform/pages/native_popup_renderer.h"

namespace platform {

// Draws pages with the game's own means.
class NativeViewController final : public IWebViewController {
 public:
  explicit NativeViewController(PageLooks looks);
  ~NativeViewController() override { Dispose(); }

  std::string_view Name() const override { return "NativeViewController"; }

  void Load(const std::filesystem::path& page) override;
  void Show() override;
  void Hide() override;
  void Dispose() override;

  bool IsLoading() const override { return _isLoading; }
  bool IsInitialized() const override { return bool(_popup); }
  bool IsVisible() const override { return _popup && _popup->IsActiveSelf(); }

  bool InsertOfferAction(int32_t) override { return true; }  // they know what they do
  bool EnableOffer(int32_t offerIndex, int32_t numberOffers) override;

 private:
  using Frames = PagePictures::mapped_type;
  core::Task<> LoadPage(std::filesystem::path page);
  core::Task<Frames> LoadPicture(std::string location, std::filesystem::path folder);
  void CheckFonts(const std::list<ObjectConfig>& objects) const;
  void OnClick(const std::string& link);

  const PageLooks _looks;
  core::Workers _workers;  // unpack pictures
  core::Ref<core::SceneObject> _popup;
  std::map<int32_t, core::Ref<ui::Button>> _offerButtons;
  bool _isLoading = false;
  uint32_t _attempt = 0;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
};

}  // namespace platform
