// pack CONTENT OUTPUT: packs the sample content.
// pack --described FILE: lists all that content may name of the program's classes.
#include <cstdio>
#include <cstring>
#include <fstream>

#include "Packer.h"
#include "app/Types.h"
#include "engine/Types.h"

// A file that cannot be opened or written needs no check of its own: the stream stays failed
// through all the writes, and the flush at the end turns that into exit code 1.
static int List(const char* path) {
  std::ofstream out(path);
  for (const engine::TypeInfo* type : engine::AllTypes()) {
    out << type->name << ": " << type->baseName << (type->create ? "" : " (not made)") << '\n';
    for (auto& field : type->fields)
      out << "  " << field.name << ' ' << (field.kind ? field.kind->valueName : "") << '\n';
    for (auto& operation : type->operations) out << "  " << operation.name << '/' << operation.parameters << '\n';
    for (auto& event : type->events) out << "  event " << event.name << '\n';
    for (auto& [name, value] : type->constants) out << "  " << name << " = " << value.ToText() << '\n';
  }
  return out.flush() ? 0 : 1;
}

int main(int argc, char** argv) {
  // Both forms take exactly two arguments, so one count serves for both.
  if (argc != 3) {
    std::fprintf(stderr, "usage: pack CONTENT OUTPUT\n       pack --described FILE\n");
    return 2;
  }
  // Comes before the branch, so that List and the packer both run with the types registered.
  app::RegisterAllTypes();
  if (std::strcmp(argv[1], "--described") == 0) return List(argv[2]);
  return pack::Packer(argv[1], argv[2]).Run() ? 0 : 1;
}
