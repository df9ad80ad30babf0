#pragma once

namespace core {

// Replaces a file in one step: whatever happens, either the old or the new content is there, and complete.
// Only this user may read the file. With `waitsForDisk` = false, the caller doesn't wait while the disk is
// busy, but a power cut may leave the file empty.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, bool waitsForDisk = true);

// True if a name from outside is safe to use for a file: it can't lead to another folder.
bool IsPlainFileName(std::string_view name);

// Returns nullopt if there is no such file.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

}  // namespace core
