-- With which picture quality a device starts, and what each quality sets.
return {
  -- memory in MB, cores, MHz; the best that a device meets counts. No device is named by its model so far.
  AndroidCommEffectSettingCfg = {
    {mem_size = 1800, core_num = 4, cpu_freq = 1400, screen_size = "any", setting_id = 1},
    {mem_size = 3500, core_num = 4, cpu_freq = 1800, screen_size = "any", setting_id = 2},
  },
  EffectSettingCfg = {
    {setting_id = 0, screen_scale = 0.6, ingame_engine_quality = 0, ui_engine_quality = 1, ingame_shader_lod = 200, ui_shader_lod = 200},
    {setting_id = 1, screen_scale = 0.8, ingame_engine_quality = 2, ui_engine_quality = 3, ingame_shader_lod = 400, ui_shader_lod = 400},
    {setting_id = 2, screen_scale = 1, ingame_engine_quality = 4, ui_engine_quality = 5, ingame_shader_lod = 600, ui_shader_lod = 600,
      bloomSwitch = 1, motionSwitch = 1},
  },
}
