#pragma once

#include "engine/core/json.h"

namespace backend {

struct DocumentFile {
  json::Value content;
  std::string hash;  // of the text, as it was written
};
using DocumentFiles = std::map<std::string, DocumentFile>;  // by document

// What a back end keeps of the documents for its next start: the last state without mistakes, and which
// documents it is checking.
class KeptDocuments {
 public:
  explicit KeptDocuments(std::filesystem::path file);  // with an empty path it keeps nothing

  std::optional<DocumentFiles> Read() const;  // throws if the file can't be read
  void Write(const DocumentFiles& documents) const;

  // Runs `check`. If the back end ends meanwhile, HasEndedBackEnd is true of these documents afterwards.
  void Check(const DocumentFiles& documents, const std::function<void()>& check) const;
  bool HasEndedBackEnd(const DocumentFiles& documents) const;

 private:
  const std::filesystem::path _file, _checked;  // the latter exists during a check
};

}  // namespace backend
