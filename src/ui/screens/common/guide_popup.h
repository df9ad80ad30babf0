#pragma once

#include "ui/kit/popup/popup.h"

namespace analytics {
class RudaraAnalytics;
}

namespace ui {

class BulletGroupView;
class RemoteVideoView;

// Explains something page by page. On the last page, the player confirms having understood.
class GuidePopupView : public PopupView {
 public:
  struct Page {
    std::string_view Picture, TextKey;  // without them there is room for something else
  };
  static GuidePopupView& Create(std::string name, std::string_view titleKey, std::span<const Page> pages);

  void SelectPage(int page);
  core::Transform& SheetOf(int page) const { return _pages.at(size_t(page)).Sheet->GetTransform(); }
  void SetText(int page, const LocalizedString& text);
  // Plays videos in place of the pictures: "1.mp4" of this folder for the first page, and so on. If a video
  // isn't available, the page keeps its picture.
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

// Explains how to move the game to another account.
std::shared_ptr<GuidePopupViewController> CreateSwitchAccountStepsPopupViewController(
    const std::shared_ptr<analytics::RudaraAnalytics>& analytics);
// Explains what shards are good for.
std::shared_ptr<GuidePopupViewController> CreateSignatureMoveInfoPopupViewController();

}  // namespace ui
