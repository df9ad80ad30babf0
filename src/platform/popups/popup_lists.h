#pragma once

namespace platform {

struct PopupListUpdate {
  std::string Source;  // whose list it is
  std::vector<std::string> PopupIds;
};

// For one source: what has become of the popups on its list.
struct DownloadCallbacks {
  std::function<void(const std::string& popupId)> DownloadCallback;
  std::function<void(const std::string& popupId, const std::string& error)> DownloadErrorCallback;
};

// Which popups who wants. Any part of a game may be a source, with a list of its own.
class PopupLists {
 public:
  void Override(const PopupListUpdate& update);  // in place of the former list
  void Update(const PopupListUpdate& update);    // beside what stands there
  void Remove(const PopupListUpdate& update);

  std::vector<std::string> GetPopupListBySource(const std::string& source) const;
  std::vector<std::string> All() const;  // each once

  void Registry(const std::string& source,
                DownloadCallbacks callbacks);  // empty ones: it doesn't care any more
  void TellDownloaded(const std::string& popupId) const;
  void TellError(const std::string& popupId, const std::string& error) const;

 private:
  std::vector<DownloadCallbacks> ListenersOf(const std::string& popupId) const;

  std::map<std::string, std::vector<std::string>> _popupIdsBySource;
  std::map<std::string, DownloadCallbacks> _callbacks;
};

}  // namespace platform
