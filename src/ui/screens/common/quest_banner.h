#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/common/notification_banners.h"

namespace core {
class Tween;
}

namespace ui {

class Bar;
class Image;
class Text;

// A banner that slides in from the screen's upper edge, lets the quest's bar grow to the new score, and
// leaves.
class QuestProgressNotificationView : public QuestBannerView {
 public:
  static QuestProgressNotificationView& Create(const Services& services);

  void Setup(const metagame::QuestProgressInfo& progress) override;
  void Show(bool briefly) override;

 private:
  void ShowScore(float score);
  void Celebrate();
  core::Tween& Slide(float offset);

  Services _services;
  core::Ref<Image> _notification, _questComplete;
  core::Ref<Text> _notificationText, _questProgress, _score;
  core::Ref<Bar> _progressBar;
  core::Ref<core::Tween> _sequence;
  metagame::QuestProgressInfo _progressInfo;
  float _shownScore = 0;
};

// The handler's banners lie over all screens.
std::shared_ptr<NotificationBannerHandler> CreateNotificationBannerHandler(const Services& services);

}  // namespace ui
