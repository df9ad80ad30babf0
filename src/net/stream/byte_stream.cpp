/*
 * Moves bytes between two buffers and a socket without waiting, either in the clear or through
 * OpenSSL. A TlsContext holds certificates and settings that several connections can share, and a
 * ByteStream makes its own TLS session from it. Advance first sends from `unsent`, then fills
 * `received`. Read and Write return 0 when nothing can move now, and throw once the connection is
 * unusable. With TLS, both pass their results through Outcome, which also notes for Events when
 * poll() must wait for room to write.
 */
#include "net/stream/byte_stream.h"

#include <arpa/inet.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

namespace net {

// Takes the oldest error from this thread's OpenSSL queue and drops the rest: SSL_get_error looks
// at that queue, so a leftover could make a later call seem to have failed.
static std::string TlsReason() {
  char text[256] = "no reason given";
  if (const auto error = ERR_get_error()) ERR_error_string_n(error, text, sizeof text);
  ERR_clear_error();
  return text;
}

TlsContext::TlsContext(bool isServer)
    : _context(SSL_CTX_new(isServer ? TLS_server_method() : TLS_client_method())), _isServer(isServer) {
  SSL_CTX_set_min_proto_version(_context, TLS1_2_VERSION);
  // Advance erases whatever a partial write has sent. `unsent` may have moved to other memory
  // before OpenSSL is asked to write the same bytes again.
  SSL_CTX_set_mode(_context, SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
  // Otherwise SSL_read wouldn't return while a client keeps sending new keys or handshakes in place of data.
  if (isServer) SSL_CTX_clear_mode(_context, SSL_MODE_AUTO_RETRY);
  signal(SIGPIPE, SIG_IGN);  // OpenSSL writes to connections that the other side has closed
}

TlsContext::~TlsContext() { SSL_CTX_free(_context); }

std::shared_ptr<TlsContext> TlsContext::ForClient(const std::filesystem::path& trusted) {
  // Owned before anything can throw, so that a failed load frees the context, too.
  std::shared_ptr<TlsContext> tls(new TlsContext(false));
  if (SSL_CTX_load_verify_locations(tls->_context, trusted.c_str(), nullptr) != 1)
    throw core::InvalidOperation("no certificates in " + trusted.string() + ": " + TlsReason());
  SSL_CTX_set_verify(tls->_context, SSL_VERIFY_PEER, nullptr);
  return tls;
}

std::shared_ptr<TlsContext> TlsContext::ForClient() {
  std::shared_ptr<TlsContext> tls(new TlsContext(false));
  SSL_CTX_set_default_verify_paths(tls->_context);
  SSL_CTX_set_verify(tls->_context, SSL_VERIFY_PEER, nullptr);
  return tls;
}

std::shared_ptr<TlsContext> TlsContext::ForServer(const std::filesystem::path& certificate,
                                                  const std::filesystem::path& key) {
  std::shared_ptr<TlsContext> tls(new TlsContext(true));
  if (SSL_CTX_use_certificate_chain_file(tls->_context, certificate.c_str()) != 1)
    throw core::InvalidOperation("no certificate in " + certificate.string() + ": " + TlsReason());
  // Comes after the certificate, as OpenSSL then also refuses a key that doesn't belong to it.
  if (SSL_CTX_use_PrivateKey_file(tls->_context, key.c_str(), SSL_FILETYPE_PEM) != 1)
    throw core::InvalidOperation("no key of the certificate in " + key.string() + ": " + TlsReason());
  return tls;
}

ByteStream::ByteStream(int socket, const std::shared_ptr<TlsContext>& tls, const std::string& host)
    : _socket(socket) {
  if (!tls) return;
  // The session holds its own reference to the context, so `tls` may go before the stream does.
  _tls = SSL_new(tls->_context);
  SSL_set_fd(_tls, socket);
  if (tls->_isServer) {
    SSL_set_accept_state(_tls);
    return;
  }
  SSL_set_connect_state(_tls);
  in6_addr address;
  // Certificates list addresses apart from names, and TLS announces only names to a server. So an
  // address is checked as an address and isn't announced.
  if (inet_pton(AF_INET, host.c_str(), &address) == 1 || inet_pton(AF_INET6, host.c_str(), &address) == 1) {
    X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(_tls), host.c_str());
  } else {
    SSL_set1_host(_tls, host.c_str());
    SSL_set_tlsext_host_name(_tls, host.c_str());
  }
}

ByteStream::~ByteStream() {
  SSL_free(_tls);
  close(_socket);
}

// Frees memory that is no longer needed.
static void Shrink(std::string& bytes) {
  if (bytes.size() < bytes.capacity() / 4) bytes.shrink_to_fit();
}

void ByteStream::Advance() {
  _wantsWrite = false;
  while (!unsent.empty()) {
    const ssize_t sent = Write(unsent.data(), unsent.size());
    if (sent == 0) break;
    unsent.erase(0, sent);
  }
  Shrink(unsent);
  Shrink(received);
  const size_t end = std::min(receiveLimit, received.size() + mostAtOnce);
  char bytes[16384];  // a whole TLS record, because poll() doesn't see what TLS has buffered
  while (received.size() < end) {
    // The amount is checked between reads, so it can be exceeded: with 16384 bytes allowed, a read
    // of 10000 is followed by another, which may bring the total to 26384.
    const ssize_t count = Read(bytes, sizeof bytes);
    if (count == 0) break;
    received.append(bytes, count);
  }
}

bool ByteStream::IsInHandshake() const { return _tls && !SSL_is_init_finished(_tls); }

short ByteStream::Events() const {
  // TLS may be waiting for the other side's bytes while the socket has room, and POLLOUT would
  // then end each poll() at once. So with TLS, bytes added to `unsent` need a call of Advance, not
  // just a poll.
  const bool write = _wantsWrite || (!unsent.empty() && !_tls);
  const int read = received.size() < receiveLimit ? POLLIN : 0;
  return static_cast<short>(write ? read | POLLOUT : read);
}

ssize_t ByteStream::Read(char* bytes, size_t size) {
  if (_tls) return Outcome(SSL_read(_tls, bytes, static_cast<int>(size)));
  const ssize_t count = recv(_socket, bytes, size, MSG_DONTWAIT);
  if (count > 0) return count;
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return 0;
  throw core::InvalidOperation(count == 0 ? "the other side has closed the connection"
                                          : std::strerror(errno));
}

ssize_t ByteStream::Write(const char* bytes, size_t size) {
  if (_tls) return Outcome(SSL_write(_tls, bytes, static_cast<int>(std::min<size_t>(size, 1 << 20))));
  const ssize_t count = send(_socket, bytes, size, MSG_DONTWAIT | MSG_NOSIGNAL);
  if (count >= 0) return count;
  if (errno == EAGAIN || errno == EINTR) return 0;
  throw core::InvalidOperation(std::strerror(errno));
}

ssize_t ByteStream::Outcome(int result) {
  if (result > 0) return result;
  switch (SSL_get_error(_tls, result)) {
    case SSL_ERROR_WANT_READ: return 0;
    case SSL_ERROR_WANT_WRITE: _wantsWrite = true; return 0;
    case SSL_ERROR_ZERO_RETURN: throw core::InvalidOperation("the other side has closed the connection");
    default: throw core::InvalidOperation("the secure connection has failed: " + TlsReason());
  }
}

}  // namespace net
