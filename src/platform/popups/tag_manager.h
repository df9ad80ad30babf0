#pragma once

#include "engine/core/task.h"

namespace platform {

// Called for each popup that a tag was to show. `queueCount` says how many of the tag's popups still haven't
// been shown, including those that failed.
struct ShowPopupByTagCallbacks {
  std::function<void(const std::string& popupId, const std::string& tag, int32_t queueCount)> OnSuccess;
  std::function<void(const std::string& popupId, const std::string& tag, const std::string& error,
                     int32_t queueCount)>
      OnError;
};

// Which popups a tag has brought to this device, which of them it has shown, and who waits for that.
class TagManager {
 public:
  // Ends once each of the popups has been downloaded, or its download has failed.
  core::Task<> AwaitDownloads(const std::string& tag, const std::vector<std::string>& popupIds);
  void OnResourceDownloaded(const std::string& popupId) { EndDownload(popupId, true); }
  void OnResourceErrorDownload(const std::string& popupId) { EndDownload(popupId, false); }

  bool HasPopups(const std::string& tag) const { return _popupQueueByTag.contains(tag); }
  int32_t GetPendingPopupsByTag(const std::string& tag) const;

  // Returns the tag's popups that haven't been shown yet. `callbacks` will be called for each of them.
  std::vector<std::string> TrackUnshown(const std::string& tag, const ShowPopupByTagCallbacks& callbacks);
  void OnShowSuccess(const std::string& popupId);
  void OnPopupShowError(const std::string& popupId, const std::string& error);

 private:
  struct PopupTagOptions {
    std::string Id;
    bool WasShown = false;
  };
  struct Download {
    std::string tag;
    std::set<std::string> popupIds;  // that are still to come
    core::CompletionSource<> source;
  };
  struct Show {
    std::string popupId, tag;
    ShowPopupByTagCallbacks callbacks;
    int32_t queueCount = 0;
  };

  void EndDownload(const std::string& popupId, bool isHere);
  std::vector<Show> EndShow(const std::string& popupId, bool wasShown);

  std::map<std::string, std::vector<PopupTagOptions>> _popupQueueByTag;  // none of the lists is empty
  std::vector<Download> _downloads;
  std::vector<Show> _shows;
};

}  // namespace platform
