#pragma once

namespace core {

// Puts the content in the file's place in one step: whatever happens, the old or the new file stands there
// whole. Only this user may read it.
void ReplaceFile(const std::filesystem::path& path, std::string_view content);

// Whether a name from outside may stand for a file: it leads to no other folder.
bool IsPlainFileName(std::string_view name);

// None when there is no such file.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

}  // namespace core
