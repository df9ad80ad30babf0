/*
 * Converts log levels to and from text, and supplies the logger that discards everything. Its
 * level is Suppress, below that of every Log helper, so their entries are dropped before Write is
 * called.
 */
#include "platform/api/i_platform_logger.h"

#include "engine/core/utf8.h"

namespace platform {

std::string ToUpperString(PlatformLogLevel level) { return core::utf8::ToUpper(core::Name(level)); }

std::optional<PlatformLogLevel> ParseLogLevel(std::string_view text) {
  if (const auto level = core::ParseIgnoringCase<PlatformLogLevel>(text)) return level;
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must fill the whole text: "3" gives Info and "-1" Suppress, while "3x" and an empty
  // text are refused.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  const auto level = static_cast<PlatformLogLevel>(number);
  // A number without a declared level, such as 9, has no name and is refused.
  return core::Name(level).empty() ? std::nullopt : std::optional(level);
}

namespace {

class NullPlatformLogger final : public IPlatformLogger {
 public:
  PlatformLogLevel LogLevel() const override { return PlatformLogLevel::Suppress; }
  std::string Prefix() const override { return {}; }
  std::shared_ptr<IPlatformLogger> Extend() override { return MakeNullPlatformLogger(); }
  // Ignores the prefix but returns itself, so chained calls keep working.
  IPlatformLogger& WithPrefix(std::string) override { return *this; }
  IPlatformLogger& WithFields(const Fields&) override { return *this; }
  void Write(PlatformLogLevel, const std::exception*, const Message&, std::span<const core::Token>,
             const Fields&) noexcept override {}
};

}  // namespace

std::shared_ptr<IPlatformLogger> MakeNullPlatformLogger() { return std::make_shared<NullPlatformLogger>(); }

}  // namespace platform
