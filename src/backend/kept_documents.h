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

  // Runs `check`. A note says afterwards if the back end ended meanwhile.
  void Check(const DocumentFiles& documents, const std::function<void()>& check) const;
  // True if the back end ended during the last two checks of these documents. One end alone may have had
  // another reason: a second restart, or a power failure.
  bool HaveEndedBackEnd(const DocumentFiles& documents) const { return CountEnds(documents) >= 2; }

 private:
  int64_t CountEnds(const DocumentFiles& documents) const;  // of the back end, during their last checks

  const std::filesystem::path _file, _checked;  // the latter exists during a check
};

}  // namespace backend
