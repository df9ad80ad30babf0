#pragma once

namespace backend {

// True if players can see the name, and it neither hides nor turns round the text beside it.
bool IsVisibleName(std::string_view name);

}  // namespace backend
