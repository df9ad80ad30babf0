#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace net::testing {

// Writes a self-signed certificate for a host, for example "IP:127.0.0.1", and its key.
inline void WriteCertificate(const char* host, const std::string& certificateFile,
                             const std::string& keyFile) {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  X509_set_version(certificate, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  X509_NAME* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("test"), -1, -1, 0);
  X509_set_issuer_name(certificate, name);
  X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, host);
  X509_add_ext(certificate, names, -1);
  X509_sign(certificate, key, EVP_sha256());
  for (const auto& path : {certificateFile, keyFile}) {
    FILE* file = fopen(path.c_str(), "w");
    path == keyFile ? PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr)
                    : PEM_write_X509(file, certificate);
    fclose(file);
  }
  X509_EXTENSION_free(names);
  X509_free(certificate);
  EVP_PKEY_free(key);
}

}  // namespace net::testing
