#include "platform/popups/popup_lists.h"

namespace platform {

void PopupLists::Override(const PopupListUpdate& update) {
  _popupIdsBySource.erase(update.Source);
  Update(update);
}

void PopupLists::Update(const PopupListUpdate& update) {
  std::vector<std::string>& list = _popupIdsBySource[update.Source];
  for (const std::string& id : update.PopupIds)
    if (!id.empty() && std::ranges::find(list, id) == list.end()) list.push_back(id);
}

void PopupLists::Remove(const PopupListUpdate& update) {
  std::erase_if(_popupIdsBySource[update.Source], [&](const std::string& id) {
    return std::ranges::find(update.PopupIds, id) != update.PopupIds.end();
  });
}

std::vector<std::string> PopupLists::GetPopupListBySource(const std::string& source) const {
  const auto found = _popupIdsBySource.find(source);
  return found == _popupIdsBySource.end() ? std::vector<std::string>() : found->second;
}

std::vector<std::string> PopupLists::All() const {
  std::set<std::string> ids;
  for (const auto& [source, list] : _popupIdsBySource) ids.insert(list.begin(), list.end());
  return {ids.begin(), ids.end()};
}

void PopupLists::Registry(const std::string& source, DownloadCallbacks callbacks) {
  _callbacks[source] = std::move(callbacks);
}

// Returns copies, as listeners may ask for other popups, or stop listening.
std::vector<DownloadCallbacks> PopupLists::ListenersOf(const std::string& popupId) const {
  std::vector<DownloadCallbacks> listeners;
  for (const auto& [source, callbacks] : _callbacks) {
    const auto list = _popupIdsBySource.find(source);
    if (list != _popupIdsBySource.end() && std::ranges::find(list->second, popupId) != list->second.end())
      listeners.push_back(callbacks);
  }
  return listeners;
}

void PopupLists::TellDownloaded(const std::string& popupId) const {
  for (const DownloadCallbacks& listener : ListenersOf(popupId))
    if (listener.DownloadCallback) listener.DownloadCallback(popupId);
}

void PopupLists::TellError(const std::string& popupId, const std::string& error) const {
  for (const DownloadCallbacks& listener : ListenersOf(popupId))
    if (listener.DownloadErrorCallback) listener.DownloadErrorCallback(popupId, error);
}

}  // namespace platform
