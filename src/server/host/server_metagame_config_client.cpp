/*
 * Asks the back end for the configuration documents and builds a collection from its answer. Both
 * public calls end in Download, which sends the hash of each document, so that the answer can say
 * which local copies still hold; Apply then combines received and local documents. The last
 * collection and its version belong together and are replaced only after a whole answer could be
 * used. A timeout is retried at once, an absent back end after a pause, but only while there is no
 * collection yet.
 */
#include "server/host/server_metagame_config_client.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "foundation/network/tarrow_codes.h"
#include "metagame/model/config_copies.h"
#include "net/metagame/request_lanes.h"
#include "protos/metagame.pb.h"

namespace server {

using metagame::MetagameConfigCollection;
using metagame::MetagameConfigLoader;

static const std::string kRoute = "metagame.metagameRemote.get";
static constexpr double kPause = 2;  // seconds until a back end that is away is asked again

// A refusal passes on the back end's own code; other exceptions reach the caller as Internal.
void ServerMetagameConfigClient::GetMetagameConfigs(Success success, Failure failure) {
  const auto failed = [failure = std::move(failure)](const std::exception& error) {
    const auto* refusal = dynamic_cast<const net::MetagameClientResponseException*>(&error);
    failure(refusal ? refusal->Code() : std::string(foundation::TarrowCodes::Internal));
  };
  Download(std::move(success), failed, {});
}

core::Task<MetagameConfigCollection> ServerMetagameConfigClient::GetMetagameConfigsAsync(
    const core::CancelToken& token) {
  core::CompletionSource<MetagameConfigCollection> source;
  source.CancelWith(token);
  // std::current_exception() keeps the exception's real type, which a copy made from the plain
  // reference would lose. It works only because the failure callback runs while the exception is
  // being handled.
  Download([source](const MetagameConfigCollection& configs) { source.Complete(configs); },
           [source](const std::exception&) { source.Fail(std::current_exception()); }, token);
  return source.GetTask();
}

void ServerMetagameConfigClient::Download(Success success, Failed failure, const core::CancelToken& token) {
  const std::vector<std::string> names = _documents.GetAllConfigs();
  // Shared, because the answer may arrive after this method has returned and must be applied with
  // the loader that gave the hashes.
  const auto loader = std::make_shared<MetagameConfigLoader>(names);
  protos::MetagameGetArg arg;
  for (const std::string& name : names) (*arg.mutable_files())[name] = loader->GetHash(name);

  const auto answered =
      [=, self = core::Ref<ServerMetagameConfigClient>(this)](const protos::MetagameGetResponse& answer) {
        if (!self) return;
        try {
          self->_last = self->Apply(answer, *loader);
        } catch (const net::MetagameClientResponseException& refusal) {
          return failure(refusal);
        } catch (const std::exception& error) {
          logging::Error(error, "The back end's configuration can't be used");
          return failure(error);
        }
        // Stands outside the try, so that an exception from the caller's own code isn't taken for
        // a bad answer.
        success(*self->_last);
      };
  // Captures a copy of the token, not the reference, as GetMetagameConfigs passes a temporary that
  // is gone by the time of a retry.
  const auto failed = [=, self = core::Ref<ServerMetagameConfigClient>(this)](const std::exception& error) {
    const auto again = [=] {
      if (self && !token.IsCancelled()) self->Download(success, failure, token);
    };
    if (dynamic_cast<const cluster::TarrowTimeoutException*>(&error))
      return again();  // the back end is only busy
    // The back end may be about to start again: a server that has no configuration yet waits for it.
    const bool isAway = dynamic_cast<const cluster::TarrowRouteNotFoundException*>(&error);
    // With a collection from an earlier download, even an absent back end is reported at once, and
    // _last stays as it was.
    if (!isAway || !self || self->_last) return failure(error);
    core::RealDelay(kPause).Then([again](const core::Task<>& pause) {
      if (!pause.IsCancelled()) again();  // otherwise the program ends
    });
  };
  _cluster->RPC<protos::MetagameGetResponse>(cluster::Route::FromString(kRoute), arg, answered, failed)
      .Forget();
}

// Goes on after a refusal, so that each refused document is logged; the code of the last one is
// then thrown.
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
      // Adds the loader's hash, so that a document counts the same whether it was just received or
      // was there already: received with hash a1 it adds "a1 ", and when unchanged later, with a1
      // as the loader's hash, "a1 " again.
      version += loader.GetHash(name) + ' ';
      loader.LoadLocalConfig(name);
    } else {
      logging::Error("The back end refused the configuration {name}: {code} {reason}",
                     {name, file.code(), file.msg()});
      // An empty code must be replaced, because an empty refusal means below that nothing was
      // refused.
      refusal = file.code().empty() ? std::string(foundation::TarrowCodes::Unknown) : file.code();
    }
  }
  if (!refusal.empty())
    throw net::MetagameClientResponseException(kRoute, {refusal, "Failed retrieving MetagameConfig", {}});
  // Compares versions, as the cache may also have changed by a failed download or by another server.
  if (_last && version == _lastVersion) return *_last;
  MetagameConfigCollection collection;
  metagame::ReadDownload(loader, _documents.GetAllConfigs(), [&] {
    collection.UpdateConfigs(loader, _documents,
                             configuration::ShippedConfiguration(core::Folders::Content()));
  });
  // Set last: if building the collection throws, the version still describes the old _last.
  _lastVersion = version;
  return collection;
}

}  // namespace server
