#pragma once

namespace core {

// The player's settings and small things to remember, by key, on this installation. From any thread.
//
// Setting changes them at once for all readers. They reach the disk soon after Save, and at the latest when
// the program pauses or ends.
class Preferences {
 public:
  static bool Has(std::string_view key);
  static void Delete(std::string_view key);
  static void DeleteAll();

  // A missing value, or one of another kind, gives the fallback.
  static std::string GetText(std::string_view key, std::string_view fallback = "");
  static int32_t GetInt(std::string_view key, int32_t fallback = 0);
  static float GetFloat(std::string_view key, float fallback = 0);
  static void SetText(std::string_view key, std::string_view value);
  static void SetInt(std::string_view key, int32_t value);
  static void SetFloat(std::string_view key, float value);

  static void Save();    // soon, in the background
  static void Flush();   // now, if anything has changed
  static void Reload();  // forgets what isn't saved and rereads the file; for tests
};

}  // namespace core
