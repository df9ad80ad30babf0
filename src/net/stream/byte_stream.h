#pragma once

#include "engine/core/error.h"

struct ssl_st;
struct ssl_ctx_st;

namespace net {

// TLS for either side of a connection.
class TlsContext {
 public:
  static std::shared_ptr<TlsContext> ForClient(const std::filesystem::path& trusted);  // certificates
  static std::shared_ptr<TlsContext> ForClient();  // trusts whom this machine trusts
  static std::shared_ptr<TlsContext> ForServer(const std::filesystem::path& certificate,
                                               const std::filesystem::path& key);
  ~TlsContext();

 private:
  friend class ByteStream;
  explicit TlsContext(bool isServer);
  ssl_ctx_st* _context;
  bool _isServer;
};

// Bytes over a connected socket. Never waits: poll Socket() for Events() and call Advance. For one thread.
class ByteStream {
 public:
  // With TLS, the other side must prove to be this host.
  ByteStream(int socket, const std::shared_ptr<TlsContext>& tls = nullptr, const std::string& host = {});
  ~ByteStream();
  ByteStream(const ByteStream&) = delete;

  // Sends what it can, and receives some of what is there: others have a turn, too. Throws a core::Error once
  // the connection is of no more use; what came before that can still be taken.
  void Advance();

  int Socket() const { return _socket; }
  short Events() const;
  bool HasSentAll() const { return unsent.empty(); }

  std::string received, unsent;
  size_t mostReceived = SIZE_MAX;  // waits for somebody to take it before there is more

 private:
  ssize_t Read(char* bytes, size_t size);  // 0: not now
  ssize_t Write(const char* bytes, size_t size);
  ssize_t Outcome(int result);

  int _socket;
  ssl_st* _tls = nullptr;
  bool _wantsWrite = false;
};

}  // namespace net
