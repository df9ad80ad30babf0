#pragma once

#include "engine/core/task.h"
#include "engine/http/http_client.h"
#include "platform/popups/popup_data.h"

namespace platform {

// Why a request for popups, rules or journeys failed.
class ApiError : public core::Error {
 public:
  ApiError(int32_t statusCode, const std::string& description, std::string exception = {})
      : core::Error(description), StatusCode(statusCode), Exception(std::move(exception)) {}
  const int32_t StatusCode;     // of HTTP; 0: no answer came
  const std::string Exception;  // what was wrong with the answer
};

// Which popups have a tag, by tag.
struct PopupTags {
  struct PopupList {
    std::vector<std::string> ids;
  };
  std::map<std::string, PopupList> tags;
};

// Where popups come from.
class PopupService {
 public:
  virtual ~PopupService() = default;
  virtual core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) = 0;
  virtual core::Task<PopupTags> GetPopupIdsWithTags(std::string language) = 0;

  // While paused, both requests fail at once.
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

 protected:
  void CheckIsRunning() const;

 private:
  bool _isPaused = false;
};

// The popups of one game, for one player.
class ApiClient final : public PopupService {
 public:
  ApiClient(std::string_view url, std::string playerId, int32_t gameId);
  core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) override;
  core::Task<PopupTags> GetPopupIdsWithTags(std::string language) override;

 private:
  core::Task<http::Response> Get(const char* what, std::string language, http::Headers query = {}) const;

  const std::string _url, _path, _playerId;
};

}  // namespace platform
