#pragma once

namespace assets {

// Pictures of the program's characters, as matches show them: "portrait_Maya".
void ProvidePortraits();

}  // namespace assets
