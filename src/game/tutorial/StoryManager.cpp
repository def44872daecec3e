/*
 * Builds the preference name under which a section's story is marked as seen: player 42 and
 * section 7 give "42StoryFinish_7".
 */
#include "tutorial/StoryManager.h"

#include "scripting/LuaValue.h"

std::string StoryManager::FinishedKey(int sectionId) {
  uint64_t player = LuaSystem::LuaValue::GetULongData("RzLuaData.int64UserID");
  return std::to_string(player) + "StoryFinish_" + std::to_string(sectionId);
}

static void DescribeStoryManager() { engine::Describe<StoryManager>("StoryManager", "Component"); }
static const engine::Description storyManagerType(&DescribeStoryManager);
