#include <sys/auxv.h>
#include <unistd.h>

#include <csignal>
#include <iostream>

#include "app/server/server_delegate.h"
#include "app/server/standalone_matches.h"
#include "engine/core/application.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/frame.h"
#include "engine/core/log_length.h"
#include "engine/core/time.h"
#include "server/remote/bot_match_flooder.h"

namespace {

constexpr const char* kHelp = R"(Usage: rudara-server [options]

Hosts matches. Joins the cluster of its back end, which then creates matches here; ends with Ctrl-C.
Logs JSON lines.

  --standalone     without a cluster: matches are asked for in JSON lines on standard input
  --bots N         and N matches of bots are played all the time
  --help

Environment variables, with their defaults:

)";

// Names the process in everything it logs.
class ProcessEnricher final : public logging::Enricher {
 public:
  explicit ProcessEnricher(const server::ServerDefines& defines)
      : _machine(server::ServerDefines::HostName()), _connectionApi(core::Name(defines.connectionAPI)) {}
  void Enrich(logging::Properties& properties) const override {
    properties.AddIfAbsent("App", "GameServer");
    properties.AddIfAbsent("MachineName", _machine);
    properties.AddIfAbsent("ConnectionAPI", _connectionApi);
  }

 private:
  const std::string _machine, _connectionApi;
};

struct Options {
  bool isStandalone = false;
  int32_t bots = 0;
};

Options Read(std::span<char*> arguments) {
  Options options;
  for (size_t i = 1; i < arguments.size(); ++i) {
    const std::string_view option = arguments[i];
    if (option == "--standalone") {
      options.isStandalone = true;
    } else if (option == "--bots") {
      const std::string_view number = ++i < arguments.size() ? arguments[i] : "";
      const auto end = std::from_chars(number.data(), number.data() + number.size(), options.bots).ptr;
      if (number.empty() || end != number.data() + number.size() || options.bots < 1)
        throw core::Argument("--bots needs a number of matches");
    } else {
      throw core::Argument("unknown option " + std::string(option) + ", see --help");
    }
  }
  if (options.bots > 0 && !options.isStandalone) throw core::Argument("--bots goes with --standalone");
  return options;
}

// Many matches need more small memory pages than the processor can keep track of. The allocator only uses
// huge ones if an environment variable says so at the program's start, so the program restarts itself. If
// that fails, it goes on as it is.
void UseHugePages(char** arguments) {
  const char* const given = std::getenv("GLIBC_TUNABLES");
  std::string tunables = given ? given : "";
  if (tunables.find("glibc.malloc.hugetlb") != std::string::npos) return;  // done, or the operator's choice
  if (getauxval(AT_SECURE)) return;                                        // setuid: the variable is ignored
  if (!getauxval(AT_BASE)) return;  // started through an explicit loader, which would be restarted instead
  if (!tunables.empty()) tunables += ':';
  setenv("GLIBC_TUNABLES", (tunables + "glibc.malloc.hugetlb=1").c_str(), 1);
  std::error_code unknown;
  execv(std::filesystem::read_symlink("/proc/self/exe", unknown).c_str(), arguments);
}

// Sleeps until the next step of the matches is due, counted from the frame's start, or until something
// arrives.
void Sleep(double frameStart) {
  const double due = frameStart + core::Time::FixedDelta() - (core::Time::Now() - core::Time::FixedNow());
  const double seconds = std::max(0.0, due - core::Time::Real());
  core::DispatchQueue::WaitForPost(std::chrono::milliseconds(std::lround(std::ceil(seconds * 1000))));
}

}  // namespace

int main(int argc, char** argv) try {
  const std::span arguments(argv, argc);
  if (std::ranges::any_of(arguments, [](std::string_view argument) { return argument == "--help"; })) {
    std::cout << kHelp << server::ServerDefines::Help();
    return 0;
  }
  const Options options = Read(arguments);
  UseHugePages(argv);
  core::Environment::CheckNames();
  const server::ServerDefines& defines = server::ServerDefines::Get();
  logging::MinimumLevel = defines.logEventLevel;
  logging::LimitTextLength(1 << 10);
  logging::SetProcessEnricher(std::make_shared<ProcessEnricher>(defines));
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { core::Application::Quit(); });

  using Mode = app::ServerDelegate::Mode;
  const auto server =
      core::Make<app::ServerDelegate>(defines, options.isStandalone ? Mode::Standalone : Mode::Cluster);
  std::cout << json::Write(json::Object({{"ready", true}, {"port", server->Port()}})) << std::endl;
  std::optional<server::BotMatchFlooder> flooder;
  if (options.isStandalone) app::ReadStandaloneMatches(server, std::cin, std::cout);
  if (options.bots > 0)
    flooder.emplace(server->Router(), server->MapState(),
                    server::ServerMatchmakingDataFactory(metagame::MetagameConfigCollection::Offline()),
                    options.bots);
  while (!core::Application::IsQuitting()) {
    if (flooder) flooder->StartFlooding();
    const double frameStart = core::Time::Real();
    core::Frame::Run();
    Sleep(frameStart);
  }
  server->End();
  core::Application::End();
  return server->ExitCode();
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
