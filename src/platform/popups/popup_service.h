#pragma once

#include "engine/core/task.h"
#include "platform/popups/popup_data.h"

namespace platform {

// Why a service gave no popups.
class ApiError : public core::Error {
 public:
  ApiError(int32_t statusCode, const std::string& description)
      : core::Error(description), StatusCode(statusCode) {}
  const int32_t StatusCode;  // of HTTP; 0: no answer came
};

// Where popups come from.
class PopupService {
 public:
  virtual ~PopupService() = default;
  virtual core::Task<PopupsData> GetPopupsById(std::vector<std::string> popupIds, std::string language) = 0;
};

}  // namespace platform
