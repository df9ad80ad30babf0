#include "app/server/standalone_matches.h"

#include <google/protobuf/util/json_util.h>

#include <istream>
#include <ostream>

#include "app/server/server_delegate.h"
#include "engine/core/dispatch_queue.h"
#include "foundation/network/tarrow_codes.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"

namespace app {

namespace {

protos::CreateMatchResponse Create(const ServerDelegate& server, const std::string& line) try {
  protos::CreateMatchArg arg;
  const auto status = google::protobuf::util::JsonStringToMessage(line, &arg);
  if (!status.ok()) throw core::Argument(std::string(status.message()));
  if (arg.slowdownfactor() == 0) arg.set_slowdownfactor(1);
  return server.LocalRemote()->ForceCreateMatch(arg).value();
} catch (const std::exception& error) {
  protos::CreateMatchResponse refusal;
  refusal.set_code(std::string(foundation::TarrowCodes::BadRequest));
  refusal.set_msg(error.what());
  return refusal;
}

}  // namespace

void ReadStandaloneMatches(const std::shared_ptr<ServerDelegate>& server, std::istream& in,
                           std::ostream& out) {
  const core::Ref<ServerDelegate> weak(server);
  std::thread([weak, &in, &out] {
    for (std::string line; std::getline(in, line);) {
      core::DispatchQueue::Post([weak, line, &out] {
        if (!weak) return;
        std::string answer;
        google::protobuf::util::MessageToJsonString(Create(*weak, line), &answer);
        out << answer << std::endl;
      });
    }
  }).detach();
}

}  // namespace app
