#pragma once

#include "ui/kit/popup/popup.h"

namespace analytics {
class RudaraAnalytics;
}

namespace ui {

class BulletGroupView;
class RemoteVideoView;

// Explains something page by page. On the last one the player says that he has understood.
class GuidePopupView : public PopupView {
 public:
  struct Page {
    std::string_view Picture, TextKey;  // without them there is room for something else
  };
  static GuidePopupView& Create(std::string name, std::string_view titleKey, std::span<const Page> pages);

  void SelectPage(int page);
  core::Transform& SheetOf(int page) const { return _pages.at(size_t(page)).Sheet->GetTransform(); }
  void SetText(int page, const LocalizedString& text);
  // In place of the pictures: "1.mp4" of this folder for the first page, and so on. A picture stays where its video
  // can't be had.
  void PlayVideos(std::string folder);

 protected:
  void OnEnable() override;

 private:
  void PlayVideo();
  void OnVideoFailed();
  void OnNext() { SelectPage(_selectedPage + 1); }
  void OnPrevious() { SelectPage(_selectedPage - 1); }

  struct PageView {
    core::Ref<core::SceneObject> Sheet;
    core::Ref<ui::Text> Text;
  };
  std::vector<PageView> _pages;
  core::Ref<BulletGroupView> _bulletGroupView;
  core::Ref<AnimatedButton> _backButton, _nextButton, _finishButton;
  int _selectedPage = 0;
  core::Ref<RemoteVideoView> _video;
  std::string _videoFolder;
};
using GuidePopupViewController = PopupViewController<GuidePopupView>;

// How the game moves to another account.
std::shared_ptr<GuidePopupViewController> CreateSwitchAccountStepsPopupViewController(
    const std::shared_ptr<analytics::RudaraAnalytics>& analytics);
// What shards are good for.
std::shared_ptr<GuidePopupViewController> CreateSignatureMoveInfoPopupViewController();

}  // namespace ui
