// pack CONTENT OUTPUT: packs the sample content.
#include <cstdio>

#include "Packer.h"
#include "app/Types.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::fprintf(stderr, "usage: pack CONTENT OUTPUT\n");
    return 2;
  }
  app::RegisterAllTypes();
  return pack::Packer(argv[1], argv[2]).Run() ? 0 : 1;
}
