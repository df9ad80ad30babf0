#pragma once

namespace match {

// A connection that can be asked whether it still answers.
class IHealthcheckClient {
 public:
  virtual ~IHealthcheckClient() = default;
  virtual void SendHealthCheck(std::function<void()> response) = 0;  // never answers while not connected
};

}  // namespace match
