#pragma once

namespace assets {

// Provides the pictures of the program's characters, as matches show them: "portrait_Maya".
void ProvidePortraits();

}  // namespace assets
