#pragma once

namespace platform {

struct PopupListUpdate {
  std::string Source;  // whose list it is
  std::vector<std::string> PopupIds;
};

// Called for each popup on a source's list, when its download has ended or failed.
struct DownloadCallbacks {
  std::function<void(const std::string& popupId)> DownloadCallback;
  std::function<void(const std::string& popupId, const std::string& error)> DownloadErrorCallback;
};

// The popups that are wanted. Any part of a game may be a source, with a list of its own.
class PopupLists {
 public:
  void Override(const PopupListUpdate& update);  // replaces the former list
  void Update(const PopupListUpdate& update);    // adds to the list
  void Remove(const PopupListUpdate& update);

  std::vector<std::string> GetPopupListBySource(const std::string& source) const;
  std::vector<std::string> All() const;  // without duplicates

  // Sets the callbacks of a source. To end the calls, pass empty ones.
  void Registry(const std::string& source, DownloadCallbacks callbacks);
  void TellDownloaded(const std::string& popupId) const;
  void TellError(const std::string& popupId, const std::string& error) const;

 private:
  std::vector<DownloadCallbacks> ListenersOf(const std::string& popupId) const;

  std::map<std::string, std::vector<std::string>> _popupIdsBySource;
  std::map<std::string, DownloadCallbacks> _callbacks;
};

}  // namespace platform
