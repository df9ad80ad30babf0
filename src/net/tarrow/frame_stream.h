#pragma once

#include "net/tarrow/frame.h"

struct ssl_st;
struct ssl_ctx_st;

namespace net {

// TLS for either side of a connection.
class TlsContext {
 public:
  static std::shared_ptr<TlsContext> ForClient(const std::filesystem::path& trusted);  // certificates
  static std::shared_ptr<TlsContext> ForServer(const std::filesystem::path& certificate,
                                               const std::filesystem::path& key);
  ~TlsContext();

 private:
  friend class FrameStream;
  explicit TlsContext(bool isServer);
  ssl_ctx_st* _context;
  bool _isServer;
};

// Frames over a connected socket. Never waits: poll Socket() for Events() and call Advance. For one thread.
class FrameStream {
 public:
  // With TLS, the other side must prove to be this host.
  FrameStream(int socket, const std::shared_ptr<TlsContext>& tls = nullptr, const std::string& host = {});
  ~FrameStream();
  FrameStream(const FrameStream&) = delete;

  void Send(const Frame& frame) { frame.AppendTo(_unsent); }
  // Sends and receives what it can. Throws a core::Error once the connection is of no more use.
  void Advance();
  std::optional<Frame> Take() { return Frame::Take(_received); }

  int Socket() const { return _socket; }
  short Events() const;
  bool HasSentAll() const { return _unsent.empty(); }

 private:
  ssize_t Read(char* bytes, size_t size);  // 0: not now
  ssize_t Write(const char* bytes, size_t size);
  ssize_t Outcome(int result);

  int _socket;
  ssl_st* _tls = nullptr;
  bool _wantsWrite = false;
  std::string _received, _unsent;
};

}  // namespace net
