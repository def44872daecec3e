// Encodes values for the race simulation and for replay files, and has small services for races.
#pragma once

#include <optional>
#include <string>

#include "engine/Bytes.h"
#include "engine/SceneObject.h"

struct RzInGameData;
struct RzPlayerData;

struct RzUtility {
  using Writer = engine::ByteWriter;
  using Reader = engine::ByteReader;

  // Numbers that are too large lose their high bits. Beyond the end of the buffer, Ok() of writer or reader turns
  // false.
  static void ExportByte(int value, Writer& out) { out.Write(static_cast<uint8_t>(value)); }
  static void ExportInt16(int value, Writer& out) { out.Write(static_cast<int16_t>(value)); }
  static void ExportInt32(int value, Writer& out) { out.Write(int32_t{value}); }
  static void ExportInt64(int64_t value, Writer& out) { out.Write(value); }
  static void ExportFloat(float value, Writer& out) { out.Write(value); }
  static void ExportVector3(engine::Vector3 value, Writer& out);
  static void ExportQuaternion(engine::Quaternion value, Writer& out);
  static void ExportString(const std::string& value, Writer& out) { out.WriteText(value); }

  static uint8_t ReadByte(Reader& in) { return in.Read<uint8_t>(); }
  static int16_t ReadInt16(Reader& in) { return in.Read<int16_t>(); }
  static int32_t ReadInt32(Reader& in) { return in.Read<int32_t>(); }
  static float ReadFloat(Reader& in) { return in.Read<float>(); }
  static engine::Vector3 ReadVector3(Reader& in);
  static engine::Quaternion ReadQuaternion(Reader& in);
  // From a stream, which is read in the same way.
  static engine::Vector3 ReadVector3Ex(Reader& in) { return ReadVector3(in); }
  static engine::Quaternion ReadQuaternionEx(Reader& in) { return ReadQuaternion(in); }
  static std::span<const uint8_t> ReadBuffer(Reader& in, size_t size) { return in.ReadBytes(size); }

  // None when there is no such file. Throws when it cannot be read.
  static std::optional<engine::Bytes> LoadFileByte(const std::string& fileName);
  // Replaces the file by the first `size` bytes of `data`. If that fails, the old file stays.
  static bool SaveFileByte(const std::string& fileName, const engine::Bytes& data, size_t size);
  // The folder in which races are saved.
  static const std::string& GetPersistentPath();
  static int GetAndroidApiLevel() { return 30; }  // a desktop counts as a phone of today
  static double GetUTCTime();                     // seconds since 1970
  static void SetLayerRecursive(engine::SceneObject* object, int layerValue);

  // ---- files that keep a race: its set-up, its racers and the recording; see RzReplayFile.cpp ----
  // Writes nothing if the race was not recorded. Throws when the file cannot be written, or would be too large.
  static void SaveReplayFile(const std::string& fileName, const RzInGameData& race);
  // Sets `play_version` to -1 when there is no such file. For a file of another version it sets that version, and there
  // is no race to play back. Throws for a damaged file, and changes nothing then. A name that is not empty replaces
  // that of the player.
  static void LoadReplayFile(const std::string& fileName, RzInGameData& race, const std::string& ghostPlayerName);
  static void LoadReplayFile_Old(const std::string& fileName, RzInGameData& race);
  static void BinaryWritePlayerData(const RzPlayerData& player, Writer& out);
  static void BinaryReadPlayerData(RzPlayerData& player, Reader& in);
  static void BinaryReadPlayerData_Old(RzPlayerData& player, Reader& in);
  // Makes the player or the winner of the loaded race the ghost. False when the file names nobody.
  static bool PrepareGhostData(RzInGameData& race);
};
