#include "server/host/server_metagame_config_client.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "foundation/network/tarrow_codes.h"
#include "metagame/model/config_copies.h"
#include "protos/metagame.pb.h"

namespace server {

using metagame::MetagameConfigCollection;
using metagame::MetagameConfigLoader;

namespace {

// What the back end answered to one of the documents.
class Refused final : public core::Error {
 public:
  explicit Refused(const std::string& code) : Error(code) {}
};

}  // namespace

void ServerMetagameConfigClient::GetMetagameConfigs(Success success, Failure failure) {
  const std::vector<std::string> names = _documents.GetAllConfigs();
  const auto loader = std::make_shared<MetagameConfigLoader>(names);
  protos::MetagameGetArg arg;
  for (const std::string& name : names) (*arg.mutable_files())[name] = loader->GetHash(name);

  const std::string internal(foundation::TarrowCodes::Internal);
  const auto answered =
      [=, self = core::Ref<ServerMetagameConfigClient>(this)](const protos::MetagameGetResponse& answer) {
        if (!self) return;
        std::string errorCode;
        try {
          self->_last = self->Apply(answer, *loader);
        } catch (const Refused& refusal) {
          errorCode = refusal.what();
        } catch (const std::exception& error) {
          logging::Error(error, "The back end's configuration can't be used");
          errorCode = internal;
        }
        if (!errorCode.empty()) return failure(errorCode);
        success(*self->_last);
      };
  const auto failed = [=, self = core::Ref<ServerMetagameConfigClient>(this)](const std::exception& error) {
    if (!dynamic_cast<const cluster::TarrowTimeoutException*>(&error)) return failure(internal);
    if (self) self->GetMetagameConfigs(success, failure);  // the back end is there, and only busy
  };
  _cluster
      ->RPC<protos::MetagameGetResponse>(cluster::Route::FromString("metagame.metagameRemote.get"), arg,
                                         answered, failed)
      .Forget();
}

MetagameConfigCollection ServerMetagameConfigClient::Apply(const protos::MetagameGetResponse& answer,
                                                           MetagameConfigLoader& loader) {
  std::string refusal, version;
  for (const std::string& name : _documents.GetAllConfigs()) {
    const auto found = answer.payload().files().find(name);
    if (found == answer.payload().files().end()) throw core::OutOfRange("the answer lacks " + name);
    const protos::MetagameGetResponseFile& file = found->second;
    if (file.code().find("200") != std::string::npos) {
      version += file.hash() + ' ';
      loader.LoadConfig(name, json::Object({{"code", file.code()},
                                            {"msg", file.msg()},
                                            {"content", json::Parse(file.content(), name)},
                                            {"hash", file.hash()}}));
    } else if (file.code().find("304") != std::string::npos) {
      version += loader.GetHash(name) + ' ';
      loader.LoadLocalConfig(name);
    } else {
      logging::Error("The back end refused the configuration {name}: {code} {msg}",
                     {name, file.code(), file.msg()});
      refusal = file.code().empty() ? std::string(foundation::TarrowCodes::Unknown) : file.code();
    }
  }
  if (!refusal.empty()) throw Refused(refusal);
  // The cache alone doesn't tell: it may have changed by a download that failed, or by another server's.
  if (_last && version == _lastVersion) return *_last;
  MetagameConfigCollection collection;
  metagame::ReadDownload(loader, _documents.GetAllConfigs(), [&] {
    collection.UpdateConfigs(loader, _documents,
                             configuration::ShippedConfiguration(core::Folders::Content()));
  });
  _lastVersion = version;
  return collection;
}

}  // namespace server
