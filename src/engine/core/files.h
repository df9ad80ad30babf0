#pragma once

namespace core {

// Replaces a file in one step: whatever happens, either the old or the new content is there, and complete.
// Only this user may read the file.
void ReplaceFile(const std::filesystem::path& path, std::string_view content);

// True if a name from outside is safe to use for a file: it can't lead to another folder.
bool IsPlainFileName(std::string_view name);

// Returns nullopt if there is no such file.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

}  // namespace core
