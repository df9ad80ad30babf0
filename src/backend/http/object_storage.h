#pragma once

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "foundation/security/request_signer.h"

namespace backend {

// Files by bucket and key: PUT, GET and HEAD on http://<bucket>.localhost:<port>/<key>, or on
// http://<host>:<port>/<bucket>/<key>. Writing needs a signed request or a signed address, and so does
// reading what wasn't stored with "x-amz-acl: public-read". With a content folder it publishes the game's own files,
// which stand apart from the others, in "<folder>-published": operators may empty the folder at any time.
std::unique_ptr<HttpService> MakeObjectStorage(const std::string& host, uint16_t port,
                                               std::filesystem::path folder, foundation::RequestSigner signer,
                                               const Controls& controls, const Clock& clock,
                                               const std::filesystem::path& content = {});

}  // namespace backend
