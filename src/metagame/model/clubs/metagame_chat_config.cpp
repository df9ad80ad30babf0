/*
 * Loads the chat's limits and switches from the "content" of a config document.
 */
#include "metagame/model/clubs/metagame_chat_config.h"

#include "engine/core/fields.h"

FIELDS(metagame::MetagameChatConfig, {"Enabled", &R::Enabled}, {"MessageMaxLength", &R::MessageMaxLength},
       {"MessageStorageLimit", &R::MessageStorageLimit},
       {"ClientWordFilterEnabled", &R::ClientWordFilterEnabled},
       {"ClientUrlFilterEnabled", &R::ClientUrlFilterEnabled},
       {"ReconnectionTimeoutInMs", &R::ReconnectionTimeoutInMs},
       {"MaxReconnectionAttempts", &R::MaxReconnectionAttempts})

namespace metagame {

// The document is read into a new object before the assignment, so if reading throws, the current
// settings stay.
void MetagameChatConfig::UpdateConfig(const json::Value& data) {
  *this = json::Read<MetagameChatConfig>(data.At("content"), json::Complete, "chat");
}

}  // namespace metagame
