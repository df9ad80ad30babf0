#pragma once

namespace match {

// An error on a connection. The meaning of its code depends on who reports it: a disconnect reason, a socket
// error, a message code or a status; −1 when there is none.
struct NetworkingError {
  NetworkingError(int32_t code, std::string message) : Code(code), Message(std::move(message)) {}
  NetworkingError(int32_t code, const std::exception& exception)
      : Code(code), Message(exception.what()), HasException(true) {}
  explicit NetworkingError(std::string message) : NetworkingError(-1, std::move(message)) {}

  int32_t Code;
  std::string Message;
  bool HasException = false;  // the message is that of an exception
};

}  // namespace match
