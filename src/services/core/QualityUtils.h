// Coarse classes of machines.
#pragma once

struct QualityUtils {
  static int TotalMemory();  // megabytes
  static bool IsLowMem();
  static bool SupportFog();
  static int GetDefaultQualityLevel();    // 1 to 3
  static int GetDefaultTextureQuality();  // 1 full, 2 half
  static void DebugSetMipmapBias(float bias);
};
