#include <iostream>

#include "app/headless/bot_match.h"
#include "engine/core/error.h"

namespace {

constexpr const char* kHelp = R"(Usage: ./play [options]

  --bots              two bots play each other
  --headless          no window: the match as text (so far the only way)
  --seed N            the same seed gives the same match
  --points N          points to win
  --level NAME        supereasy, easy, medium or hard
  --opponent NAME     the second bot's level
  --json              with --headless: one line an event, for tools
  --help
)";

}  // namespace

int main(int argc, char** argv) try {
  app::BotMatchOptions options;
  bool headless = false;
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    const auto value = [&]() -> std::string {
      if (++i >= argc) throw core::Argument(std::string(option) + " needs a value");
      return argv[i];
    };
    const auto number = [&] {
      const std::string text = value();
      int32_t n = 0;
      const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), n);
      if (error != std::errc() || end != text.data() + text.size())
        throw core::Argument(std::string(option) + " needs a whole number, not \"" + text + "\"");
      return n;
    };
    if (option == "--help") {
      std::cout << kHelp;
      return 0;
    } else if (option == "--seed") {
      options.Seed = number();
    } else if (option == "--points") {
      options.Points = number();
    } else if (option == "--level") {
      options.Level = options.OpponentLevel = value();
    } else if (option == "--opponent") {
      options.OpponentLevel = value();
    } else if (option == "--json") {
      options.Json = true;
    } else if (option == "--headless") {
      headless = true;
    } else if (option != "--bots") {
      throw core::Argument("unknown option " + std::string(option) + ", see ./play --help");
    }
  }
  if (options.Points < 1) throw core::Argument("--points needs at least 1");
  if (!headless && !options.Json)
    std::cout << "The game has no window yet: two bots play, told as text.\n";
  return app::PlayBotMatch(options, &std::cout).Winner ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 2;
}
