#pragma once

namespace core {

// The hosts and ports of all services, by name, for client, server, tools and tests:
// content/environment.json. A file of that name in the installation's data folder overrides single entries.
class Environment {
 public:
  struct Address {
    std::string host;
    uint16_t port = 0;
    bool secure = false;          // over TLS
    bool isWithMetagame = false;  // its entry names no host, so it runs on the metagame's host
    std::string Url(std::string_view scheme = "http") const;  // "http://127.0.0.1:9003", "https://..."
    friend bool operator==(const Address&, const Address&) = default;
  };

  // Returns a service's address. If its entry names no host, it runs on the metagame's host.
  static Address At(std::string_view name);
  // Returns the address at which players' games find a service. Like At, but ignores what this installation's
  // file changes.
  static Address ForGames(std::string_view name);
  // True if the service runs on this machine. Host names under .localhost stand for the metagame's machine.
  static bool IsHere(std::string_view name);
  static bool IsThisMachine(std::string_view host);  // true for loopback and 0.0.0.0
  // Throws core::Format if this installation's file has an unknown service, which is most likely misspelt.
  static void CheckNames();
  // Saves an address for this installation. A service that took a free port lets the others know in this way.
  static void Set(std::string_view name, const Address& address);
};

}  // namespace core
