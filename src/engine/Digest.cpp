/*
 * Runs OpenSSL's MD5 over the bytes and writes each digest byte as two digits, the high half
 * first: 63 becomes "3f".
 */
#include "engine/Digest.h"

#include <openssl/evp.h>

namespace engine {

std::string Md5Hex(std::span<const uint8_t> bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr);
  std::string text;
  for (unsigned i = 0; i < length; ++i) {
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return text;
}

}  // namespace engine
