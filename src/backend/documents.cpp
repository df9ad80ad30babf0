#include "backend/documents.h"

#include "engine/core/files.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/security/crypto.h"

namespace backend {

using foundation::TarrowCodes;

const Documents::Document* Documents::Find(const std::string& name) const {
  // Names come from outside and become part of a path.
  const auto isPlain = [](char c) { return std::isalnum(static_cast<uint8_t>(c)) || c == '_' || c == '-'; };
  if (name.empty() || !std::ranges::all_of(name, isPlain)) return nullptr;
  const auto path = _folder / (name + ".json");
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(path, missing);
  if (missing) return nullptr;
  Document& document = _documents[name];
  if (document.written != written) {
    const std::string text = core::ReadFile(path).value_or("{}");
    document = {written, json::Parse(text, path.string()), foundation::ToHex(foundation::Sha1(text))};
  }
  return &document;
}

json::Value Documents::Get(const std::string& name, std::string_view knownHash) const {
  const Document* document = Find(name);
  if (!document)
    return json::Object({{"code", TarrowCodes::NotFound},
                         {"msg", "no document " + name},
                         {"content", json::Object()},
                         {"hash", ""}});
  const bool isKnown = document->hash == knownHash;
  return json::Object({{"code", isKnown ? TarrowCodes::NotModified : TarrowCodes::OK},
                       {"msg", ""},
                       {"content", isKnown ? json::Object() : document->content},
                       {"hash", document->hash}});
}

json::Value Documents::Content(const std::string& name) const {
  const Document* document = Find(name);
  return document ? document->content : json::Object();
}

}  // namespace backend
