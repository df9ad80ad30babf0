#pragma once

#include "backend/http/http_service.h"
#include "backend/matches/rooms.h"

namespace backend {

// Where match servers report how full they are:
//
//   PUT /rooms/<id> {"status": "ready", "runningMatches": 3, "metadata": {}}  ->  {"terminate": false}
//   GET /rooms                                                                ->  all rooms by id
//   DELETE /rooms/<id>                     the server learns with its next report that it is to end
std::unique_ptr<HttpService> MakeRoomScheduler(const std::string& host, uint16_t port, Rooms& rooms);

}  // namespace backend
