/*
 * Turns vectors and rotations into plain floats and back, and wraps file access, the clock and
 * scene layers for the race code.
 */
#include "setup/RzUtility.h"

#include <chrono>

#include "engine/Files.h"

using namespace engine;

void RzUtility::ExportVector3(Vector3 value, Writer& out) {
  // Three floats in the order x, y, z, which ReadVector3 must follow. A quaternion has w last.
  for (float part : {value.x, value.y, value.z}) out.Write(part);
}
void RzUtility::ExportQuaternion(Quaternion value, Writer& out) {
  for (float part : {value.x, value.y, value.z, value.w}) out.Write(part);
}

Vector3 RzUtility::ReadVector3(Reader& in) {
  Vector3 value;
  for (float* part : {&value.x, &value.y, &value.z}) *part = in.Read<float>();
  return value;
}
Quaternion RzUtility::ReadQuaternion(Reader& in) {
  Quaternion value;
  for (float* part : {&value.x, &value.y, &value.z, &value.w}) *part = in.Read<float>();
  return value;
}

std::optional<Bytes> RzUtility::LoadFileByte(const std::string& fileName) {
  // Separates a missing file, which callers can handle, from one that exists but cannot be read.
  if (!files::Exists(fileName)) return {};
  if (auto bytes = files::Read(fileName)) return bytes;
  throw std::runtime_error("cannot read " + fileName);
}

bool RzUtility::SaveFileByte(const std::string& fileName, const Bytes& data, size_t size) {
  // The size is capped because taking more bytes from a span than it has is undefined.
  return files::Write(fileName, std::span(data).first(std::min(size, data.size())));
}

const std::string& RzUtility::GetPersistentPath() { return files::PersistentFolder(); }

double RzUtility::GetUTCTime() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void RzUtility::SetLayerRecursive(SceneObject* object, int layerValue) {
  if (object) object->SetLayerRecursively(layerValue);
}
