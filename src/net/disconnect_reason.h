#pragma once

#include "engine/core/enumeration.h"

namespace net {

// Why a connection ended or never came about; the code of the error that callers get.
ENUM(DisconnectReason, int32_t, ConnectionFailed, Timeout, HostUnreachable, NetworkUnreachable,
     RemoteConnectionClose, DisconnectPeerCalled, ConnectionRejected, InvalidProtocol, UnknownHost, Reconnect,
     PeerToPeerConnection, PeerNotFound)

}  // namespace net
