#pragma once

#include "engine/core/completion.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "ui/framework/view.h"

namespace ui {

// Slides in over whatever screen is open, shows how far a quest is, and destroys itself.
class QuestBannerView : public CanvasView {
 public:
  core::Event<> Destroyed;

  // Can be called again while the banner shows.
  virtual void Setup(const metagame::QuestProgressInfo& progress) = 0;
  virtual void Show(bool briefly) = 0;  // true: other banners are waiting

 protected:
  void OnDestroy() override { Destroyed(); }
};

// Announces the progress of quests, one banner after the other.
class NotificationBannerHandler : public core::Object {
 public:
  using MakeBanner = std::function<QuestBannerView&()>;

  // Banners lie above `parent`.
  NotificationBannerHandler(std::shared_ptr<metagame::MetagameQuestsCache> quests,
                            std::shared_ptr<metagame::MetagameBagCache> bags, core::Ref<View> parent,
                            MakeBanner makeBanner);
  ~NotificationBannerHandler() override;  // also destroys the banners that show or wait

  // For screens that must not be covered: new banners wait until all completions returned here have finished,
  // and a moment longer, as another such screen may follow at once.
  [[nodiscard]] core::Completion HoldBack();
  bool IsHeldBack() const { return _holds > 0; }

 private:
  struct BannerEvent {
    std::string ID;
    int32_t OldScore;
    core::Ref<QuestBannerView> View;
  };
  void OnQuestsProgressed(const std::vector<metagame::QuestProgressInfo>& quests);
  void OnVictoryBagPointsChanged(const metagame::MetagameVictoryBag& bag, int32_t pointsAdded);
  void PresentQuestProgress(const metagame::QuestProgressInfo& progress, bool forceCreate);
  void Release();
  void OnDestroyed();
  void ShowNext();

  const std::shared_ptr<metagame::MetagameQuestsCache> _quests;
  const core::Ref<View> _parentView;
  const MakeBanner _makeBanner;
  std::deque<BannerEvent> _queue;  // the first one shows
  bool _isShowing = false;
  int32_t _holds = 0;
};

}  // namespace ui
