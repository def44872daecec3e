// The program's own texts, for tests of what screens show.
#pragma once

#include <gtest/gtest.h>

#include "app/Types.h"
#include "config/LocalizationMgr.h"
#include "engine/Files.h"

struct TestWithTexts : testing::Test {
  static void SetUpTestSuite() {
    engine::files::SetFolders(CONTENT_DIR, testing::TempDir(), "");
    app::RegisterAllTypes();
    LocalizationMgr::RestoreLanguage(LanguageType::CN);
  }
};
