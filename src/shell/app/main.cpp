/*
 * Runs the scene named by the first argument, else "launch".
 */
#include "app/Program.h"

int main(int argc, char** argv) { return app::Run(argc > 1 ? argv[1] : "launch"); }
