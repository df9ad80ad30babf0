#include "backend/remotes/remotes.h"
#include "foundation/network/tarrow_codes.h"
#include "protos/metagame.pb.h"

namespace backend {

namespace {

// The configuration documents for match servers.
class MetagameRemote final : public cluster::BaseRemote {
 public:
  explicit MetagameRemote(Services& services) : _services(services) { Serve<&MetagameRemote::Get>("get"); }

  core::Task<protos::MetagameGetResponse> Get(protos::MetagameGetArg arg) {
    protos::MetagameGetResponse response;
    response.set_code(std::string(foundation::TarrowCodes::OK));
    for (const auto& [name, hash] : arg.files()) {
      const json::Value document = _services.documents.Get(name, hash);
      auto& file = (*response.mutable_payload()->mutable_files())[name];
      file.set_code(document["code"].Text());
      file.set_msg(document["msg"].Text());
      file.set_content(json::Write(document["content"]));
      file.set_hash(document["hash"].Text());
    }
    co_return response;
  }

 private:
  Services& _services;
};

}  // namespace

std::shared_ptr<cluster::BaseRemote> MakeMetagameRemote(Services& services) {
  return std::make_shared<MetagameRemote>(services);
}

}  // namespace backend
