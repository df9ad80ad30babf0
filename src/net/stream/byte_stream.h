#pragma once

#include "engine/core/error.h"

struct ssl_st;
struct ssl_ctx_st;

namespace net {

// TLS for either side of a connection.
class TlsContext {
 public:
  // `trusted` is a file with the certificates to trust.
  static std::shared_ptr<TlsContext> ForClient(const std::filesystem::path& trusted);
  static std::shared_ptr<TlsContext> ForClient();  // trusts the same certificates as this machine
  static std::shared_ptr<TlsContext> ForServer(const std::filesystem::path& certificate,
                                               const std::filesystem::path& key);
  ~TlsContext();

 private:
  friend class ByteStream;
  explicit TlsContext(bool isServer);
  ssl_ctx_st* _context;
  bool _isServer;
};

// Sends and receives bytes over a connected socket. Never waits: poll Socket() for Events() and call Advance.
// For one thread.
class ByteStream {
 public:
  // With TLS, the other side must prove that it is `host`.
  ByteStream(int socket, const std::shared_ptr<TlsContext>& tls = nullptr, const std::string& host = {});
  ~ByteStream();
  ByteStream(const ByteStream&) = delete;

  // Sends as much as it can, and receives a limited amount, to leave time for others. Throws a core::Error
  // once the connection is unusable. What arrived before that stays in `received`.
  void Advance();

  int Socket() const { return _socket; }
  short Events() const;
  bool HasSentAll() const { return unsent.empty(); }
  bool IsInHandshake() const;  // TLS isn't ready yet: the next Advance may take a millisecond

  std::string received, unsent;
  // Nothing more is received while `received` is this long: its owner must take bytes off it.
  size_t receiveLimit = SIZE_MAX;
  size_t mostAtOnce = 16 << 10;  // bytes that one Advance receives

 private:
  ssize_t Read(char* bytes, size_t size);  // 0: nothing now
  ssize_t Write(const char* bytes, size_t size);
  ssize_t Outcome(int result);

  int _socket;
  ssl_st* _tls = nullptr;
  bool _wantsWrite = false;
};

}  // namespace net
