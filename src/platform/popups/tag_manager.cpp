/*
 * Follows a tag's popups from download to show. AwaitDownloads records which ids are still to
 * come, and EndDownload strikes them off, files those that arrived under their tag and completes
 * the waiting task. TrackUnshown then pairs the unshown ones with the caller's callbacks, until
 * EndShow takes the pairs out again and marks the popup if it was shown.
 */
#include "platform/popups/tag_manager.h"

namespace platform {

core::Task<> TagManager::AwaitDownloads(const std::string& tag, const std::vector<std::string>& popupIds) {
  // The set merges repeated ids. With the empty id dropped, a list such as {""} leaves nothing to
  // wait for and gives a completed task.
  Download download{tag, {popupIds.begin(), popupIds.end()}, {}};
  download.popupIds.erase("");
  if (download.popupIds.empty()) return core::Task<>::Completed();
  return _downloads.emplace_back(std::move(download)).source.GetTask();
}

void TagManager::EndDownload(const std::string& popupId, bool isHere) {
  std::vector<core::CompletionSource<>> ended;
  for (Download& download : _downloads) {
    if (!download.popupIds.erase(popupId)) continue;
    if (isHere) {
      // The new list gets its first popup at once, which keeps the rule that no list is empty. A
      // failed download ends the wait too, but adds nothing here.
      auto& popups = _popupQueueByTag[download.tag];
      if (std::ranges::find(popups, popupId, &PopupTagOptions::Id) == popups.end())
        popups.push_back({popupId});
    }
    if (download.popupIds.empty()) ended.push_back(download.source);
  }
  std::erase_if(_downloads, [](const Download& download) { return download.popupIds.empty(); });
  // Sources complete after the loop and the erase, so code that resumes here may call
  // AwaitDownloads without disturbing an iteration over _downloads.
  for (const auto& source : ended) source.Complete();
}

int32_t TagManager::GetPendingPopupsByTag(const std::string& tag) const {
  const auto popups = _popupQueueByTag.find(tag);
  return popups == _popupQueueByTag.end()
             ? 0
             : int32_t(std::ranges::count(popups->second, false, &PopupTagOptions::WasShown));
}

std::vector<std::string> TagManager::TrackUnshown(const std::string& tag,
                                                  const ShowPopupByTagCallbacks& callbacks) {
  std::vector<std::string> popupIds;
  const auto popups = _popupQueueByTag.find(tag);
  if (popups == _popupQueueByTag.end()) return popupIds;
  for (const PopupTagOptions& popup : popups->second)
    if (!popup.WasShown) {
      popupIds.push_back(popup.Id);
      // A popup tracked twice has two entries, and its outcome reaches both callbacks.
      _shows.push_back({popup.Id, tag, callbacks});
    }
  return popupIds;
}

std::vector<TagManager::Show> TagManager::EndShow(const std::string& popupId, bool wasShown) {
  const auto isAnother = [&](const Show& show) { return show.popupId != popupId; };
  // Entries of this popup move to the back, with the order kept on both sides. They leave _shows
  // before any callback runs, so a callback may track popups again.
  const auto first = std::stable_partition(_shows.begin(), _shows.end(), isAnother);
  std::vector<Show> shows(std::make_move_iterator(first), std::make_move_iterator(_shows.end()));
  _shows.erase(first, _shows.end());
  for (Show& show : shows) {
    for (PopupTagOptions& popup : _popupQueueByTag[show.tag])
      if (popup.Id == popupId) popup.WasShown = popup.WasShown || wasShown;
    // Counted after the flag is set: with two unshown popups, a success reports 1 and a failure 2.
    // A popup once shown stays marked, even if a later show fails.
    show.queueCount = GetPendingPopupsByTag(show.tag);
  }
  return shows;
}

void TagManager::OnShowSuccess(const std::string& popupId) {
  for (const Show& show : EndShow(popupId, true))
    if (show.callbacks.OnSuccess) show.callbacks.OnSuccess(show.popupId, show.tag, show.queueCount);
}

void TagManager::OnPopupShowError(const std::string& popupId, const std::string& error) {
  for (const Show& show : EndShow(popupId, false))
    if (show.callbacks.OnError) show.callbacks.OnError(show.popupId, show.tag, error, show.queueCount);
}

}  // namespace platform
