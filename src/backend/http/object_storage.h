#pragma once

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "foundation/security/request_signer.h"

namespace backend {

// Files by bucket and key: PUT, GET and HEAD on http://<bucket>.localhost:<port>/<key>, or on
// http://<host>:<port>/<bucket>/<key>. Writing needs a signed request or a signed address, and so does
// reading what wasn't stored by a signed request with "x-amz-acl: public-read". If `content` is given, the
// game's own files in it are published, too. Copies of them are kept in "<folder>-published", so that
// operators may empty `folder` at any time. `reminders` is the folder of the pictures in players'
// notifications, which anybody may read.
std::unique_ptr<HttpService> MakeObjectStorage(const std::string& host, uint16_t port,
                                               std::filesystem::path folder, foundation::RequestSigner signer,
                                               const Controls& controls, const Clock& clock,
                                               const std::filesystem::path& content = {},
                                               const std::filesystem::path& reminders = {});

}  // namespace backend
