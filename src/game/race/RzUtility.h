// The one encoding of all that crosses to the race simulation, and small services of the races.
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

  // Numbers are cut to their low bits. A writer or reader that has come to its end says so in Ok().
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
  static std::span<const uint8_t> ReadBuffer(Reader& in, size_t size) { return in.ReadBytes(size); }

  // None when there is no such file.
  static std::optional<engine::Bytes> LoadFileByte(const std::string& fileName);
  // The first `size` bytes in place of the whole old file, which stays when that fails.
  static bool SaveFileByte(const std::string& fileName, const engine::Bytes& data, size_t size);
  // Where races are kept. A desktop plays the part of a phone here, too.
  static const std::string& GetPersistentPath();
  static int GetAndroidApiLevel() { return 30; }  // a desktop counts as a phone of today
  static double GetUTCTime();  // seconds since 1970
  static void SetLayerRecursive(engine::SceneObject* object, int layerValue);

  // ---- files that keep a race: its set-up, its racers and the recording; see RzReplayFile.cpp ----
  // Nothing is written for a race that was not recorded. Throws when it does not fit, or cannot be written.
  static void SaveReplayFile(const std::string& fileName, const RzInGameData& race);
  // Afterwards `play_version` is -1 when there is no such file, or that of another version, and nothing else has
  // changed. Throws for a damaged file, and changes nothing. A name that is not empty replaces that of the player.
  static void LoadReplayFile(const std::string& fileName, RzInGameData& race, const std::string& ghostPlayerName);
  static void LoadReplayFile_Old(const std::string& fileName, RzInGameData& race);
  static void BinaryWritePlayerData(const RzPlayerData& player, Writer& out);
  static void BinaryReadPlayerData(RzPlayerData& player, Reader& in);
  static void BinaryReadPlayerData_Old(RzPlayerData& player, Reader& in);
  // Whom the loaded race was about becomes the ghost. False when it names nobody.
  static bool PrepareGhostData(RzInGameData& race);
};
