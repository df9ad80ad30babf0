#pragma once

#include "backend/controls.h"

namespace backend {

// Documents say "<now>", "<+7d>", "<-1h>" or "<next day>" where an answer has a time: days, hours, minutes or
// seconds from now, or the next midnight in UTC.
json::Value WithTimes(const json::Value& document, const Clock& clock);
bool IsTime(std::string_view text);  // "<now>" and the like

}  // namespace backend
