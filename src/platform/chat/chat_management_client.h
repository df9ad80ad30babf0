/*
 * Declares the client that registers players for chat and grants or withdraws their access to
 * rooms. Its fields are const, so calls share no changing state of its own, and each public method
 * is a thin wrapper that passes an Operation and a JSON body to Ask.
 */
#pragma once

#include "platform/api/chat.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"

namespace platform {

// Asks the chat's web service to register players and to let them into rooms.
class ChatManagementClient final : public IChatManagementClient, public core::Object {
 public:
  ChatManagementClient(ChatManagementOptions options, std::shared_ptr<IPlatformNetworking> networking,
                       const Identification& identification, std::shared_ptr<IPlatformLogger> logger);

  core::Task<Result<>> Register(std::string playerId, std::string password, core::CancelToken token) override;
  core::Task<Result<>> Authorize(std::string playerId, std::vector<std::string> roomIds, int64_t expiresAt,
                                 core::CancelToken token) override;
  core::Task<Result<>> Unauthorize(std::string playerId, std::vector<std::string> roomIds,
                                   core::CancelToken token) override;

 private:
  // Defined in the source file, as just the methods there use it. Ask keeps a reference to it
  // across its waits, so an Operation must outlive the task.
  struct Operation;
  core::Task<Result<>> Ask(const Operation& operation, std::string playerId, json::Value body,
                           core::CancelToken token);

  const ChatManagementOptions _options;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::string _gameId;
};

}  // namespace platform
