#pragma once

#include "backend/http/http_service.h"

namespace foundation {
class IClock;
}

namespace backend {

// Answers every GET with the seconds since 1970.
std::unique_ptr<HttpService> MakeTimeService(const std::string& host, uint16_t port,
                                             const foundation::IClock& clock);

}  // namespace backend
