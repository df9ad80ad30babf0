#pragma once

#include "engine/core/task.h"
#include "platform/popups/popup_data.h"

namespace platform {

// Why a service gave no popups.
class ApiError : public core::Error {
 public:
  ApiError(int32_t statusCode, const std::string& description, std::string exception = {})
      : core::Error(description), StatusCode(statusCode), Exception(std::move(exception)) {}
  const int32_t StatusCode;     // of HTTP; 0: no answer came
  const std::string Exception;  // what was wrong with the answer
};

// Where popups come from.
class PopupService {
 public:
  virtual ~PopupService() = default;
  virtual core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) = 0;
};

// The popups of one game, for one player.
class ApiClient final : public PopupService {
 public:
  ApiClient(std::string_view url, std::string playerId, int32_t gameId);
  core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) override;

 private:
  const std::string _url, _path, _playerId;
};

}  // namespace platform
