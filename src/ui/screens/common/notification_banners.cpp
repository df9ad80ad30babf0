/*
 * Turns quest and victory bag progress into banners that wait in one queue and show one at a time.
 * Progress comes in through the cache events and puts a banner at the back of the queue. ShowNext
 * then decides whether the front one may appear, and is asked again when a banner ends or a hold
 * has run out. The front entry stays queued while its banner shows, so later progress of the same
 * quest can still reach it.
 */
#include "ui/screens/common/notification_banners.h"

#include "engine/core/delay.h"

namespace ui {

using metagame::QuestProgressInfo;

NotificationBannerHandler::NotificationBannerHandler(std::shared_ptr<metagame::MetagameQuestsCache> quests,
                                                     std::shared_ptr<metagame::MetagameBagCache> bags,
                                                     core::Ref<View> parent, MakeBanner makeBanner)
    : _quests(std::move(quests)), _parentView(std::move(parent)), _makeBanner(std::move(makeBanner)) {
  _quests->QuestsProgressed.Add<&NotificationBannerHandler::OnQuestsProgressed>(this);
  bags->VictoryBagPointsChanged.Add<&NotificationBannerHandler::OnVictoryBagPointsChanged>(this);
}

NotificationBannerHandler::~NotificationBannerHandler() {
  for (const BannerEvent& event : _queue)
    if (event.View) event.View->Destroy();
}

core::Completion NotificationBannerHandler::HoldBack() {
  ++_holds;
  return core::Completion([self = core::Ref<NotificationBannerHandler>(this)] {
    if (self) self->Release();
  });
}

void NotificationBannerHandler::Release() {
  constexpr double moment = 0.3;  // seconds
  // The hold still counts during this delay. If another HoldBack comes within it, the count goes
  // from 1 to 2 and back to 1, and no waiting banner slips in between.
  core::RealDelay(moment).Then(this, [this](const core::Task<>&) {
    --_holds;
    ShowNext();
  });
}

void NotificationBannerHandler::OnQuestsProgressed(const std::vector<QuestProgressInfo>& quests) {
  if (!_quests->IsNotificationEnabled()) return;
  for (const QuestProgressInfo& progress : quests) PresentQuestProgress(progress, false);
}

void NotificationBannerHandler::OnVictoryBagPointsChanged(const metagame::MetagameVictoryBag& bag,
                                                          int32_t pointsAdded) {
  if (pointsAdded > 0 && _quests->IsNotificationEnabled())
    PresentQuestProgress(_quests->WrapVictoryBagInQuestProgressInfo(bag, pointsAdded), true);
}

// A banner that still exists is updated with all progress since it was created.
void NotificationBannerHandler::PresentQuestProgress(const QuestProgressInfo& progress, bool forceCreate) {
  const std::string& id = progress.Quest->Id;
  const auto waiting = std::ranges::find(_queue, id, &BannerEvent::ID);
  // If a banner was made when the score went from 3 to 5, and the score then reaches 6, the banner
  // is set up again from 3. Victory bags pass forceCreate and get a new banner each time.
  if (!forceCreate && waiting != _queue.end() && waiting->View)
    return waiting->View->Setup({progress.Quest, waiting->OldScore});
  QuestBannerView& banner = _makeBanner();
  banner.Setup(progress);
  _queue.push_back({id, progress.OldScore, &banner});
  ShowNext();
}

void NotificationBannerHandler::OnDestroyed() {
  _isShowing = false;
  _queue.pop_front();
  ShowNext();
}

void NotificationBannerHandler::ShowNext() {
  if (_isShowing || _holds > 0) return;
  while (!_queue.empty() && !_queue.front().View) _queue.pop_front();
  if (_queue.empty() || !_parentView) return;
  _isShowing = true;
  QuestBannerView& banner = *_queue.front().View;
  banner.Destroyed.Add<&NotificationBannerHandler::OnDestroyed>(this);
  banner.AddAsSubview(_parentView.Get(), RelativeViewPlacement::Above, 0);
  banner.Show(_queue.size() > 1);
}

}  // namespace ui
