-- How karts drive. A kart's row, its wheels' and its driver's are added up. Speeds in km/h, angles in degrees (a second),
-- times in seconds.

-- What all karts have in common; the rows below say what makes each one its own.
local plain = {
  mass = 100, max_speed = 100, drift_nitro_speed = 130, acc = 12,
  min_speed_angle = 92, max_speed_angle = 40, slide_angle = 8,
  drift_angle = 60, drift_inner_angle = 44, drift_outer_angle = 50, drift_start_angle = 16,
  suv = 15, traction = 7.5,
  first_boost_time = 0.9, second_boost_time = 1.7, first_drift_boost_angle = 58, second_drift_boost_angle = 128,
  wind_break = 1, wind_broken_angle = 14, wind_broken_dist = 18,
  min_slide_speed = 55, slide_delay = 0.5, min_drift_speed = 45,
  speed_mode_accum_blue = 0.24, speed_mode_accum_red = 0.42, speed_mode_nitro_speed = 130, speed_mode_nitro_time = 2.4,
  jump_height = 0.55, jump_up_time = 0.13,
  turn_chassis_vis_angle = 5, turn_wheel_vis_angle = 24, turn_vis_angle_speed = 120,
  slide_chassis_vis_angle = 9, slide_wheel_vis_angle = 26, slide_vis_angle_speed = 140,
  drift_chassis_vis_angle = 16, drift_wheel_vis_angle = 30, drift_wheel_vis_max_angle = 38, drift_vis_angle_speed = 200,
  turn_tilt = 3, slide_tilt = 4, drift_tilt = 7,
}

local function kart(name, changes)
  local row = with(plain, {name = name})
  for key, change in pairs(changes) do
    if not plain[key] then error(name .. ": no value " .. key) end
    row[key] = plain[key] + change
  end
  return row
end

-- Only differences: they are added to a kart's row.
local function part(name, changes) changes.name = name return changes end

Table "KartCfg" (complete(kartBodies, {
  kart("Pebble", {}),
  kart("Comet", {max_speed = 3, acc = -2, max_speed_angle = -3, wind_break = 0.3, mass = 10}),
  kart("Acorn", {max_speed = -1, acc = 3, max_speed_angle = 3, drift_inner_angle = 4, mass = -20}),
  kart("Tugboat", {max_speed = 0.5, acc = -1.5, mass = 60, suv = 20, traction = 1, drift_angle = -4}),
  kart("Swallow", {drift_angle = 5, drift_inner_angle = 6, first_drift_boost_angle = -8, second_drift_boost_angle = -18,
    drift_nitro_speed = 2, traction = -0.5, mass = -10}),
  kart("Cactus", {suv = 40, acc = 1, max_speed = -0.5, max_speed_angle = -1}),
  kart("Teapot", {traction = 1.5, max_speed_angle = 2, acc = 1, max_speed = -0.5, mass = 30}),
  kart("Windmill", {wind_break = 0.5, max_speed = 1.5, suv = 5, acc = -0.5, drift_angle = 2}),
}))

Table "WheelParamCfg" (complete(kartWheels, {
  part("Road", {}),
  part("Slick", {max_speed = 1.5, suv = -8, traction = -0.5}),
  part("Balloon", {suv = 18, max_speed = -1.5, traction = 0.5}),
  part("Roller", {acc = 1.2, max_speed = -0.8, mass = -6}),
}))

Table "CharParamCfg" (complete(kartDrivers, {
  part("Mika", {}),
  part("Bram", {mass = 18, max_speed = 1, acc = -0.8}),
  part("Suki", {mass = -12, acc = 1, max_speed = -0.6}),
  part("Otis", {mass = 24, max_speed = 1.4, max_speed_angle = -1.5}),
  part("Fern", {drift_inner_angle = 2, first_drift_boost_angle = -2}),
  part("Rook", {traction = 0.5, drift_nitro_speed = 1.5}),
  part("Pipa", {acc = 0.6, max_speed_angle = 1}),
  part("Gus", {suv = 8, mass = 10}),
}))

-- Whole rows for computer karts: strong, middle, weak. Their mass comes from what they drive.
Table "AIKartCfg" {
  kart("strong", {max_speed = -3, drift_nitro_speed = -3}),
  kart("middle", {max_speed = -10, drift_nitro_speed = -4, acc = -0.5}),
  kart("weak", {max_speed = -10, drift_nitro_speed = -1, acc = -1}),  -- for drivers who do not drift
  kart("learner", {max_speed = -50, drift_nitro_speed = -40, acc = -5}),  -- loses against whoever takes his first lesson
}

-- Bonuses of decorations and strengthening; row 0 changes nothing.
Table "ModelParamCfg" {part("none", {}), part("light", {acc = 0.2}), part("quick", {max_speed = 0.3})}
Table "StrengthDataCfg" {part("none", {}), part("engine", {acc = 0.4}), part("tank", {speed_mode_nitro_time = 0.05})}

Record "WorldGlobalCfg" {
  kart_brack_acc = 26, kart_brack_speed = 28,
  wind_break_min_speed = 70, wind_break_time = 1.1, wind_break_nitro_time = 1.2, wind_break_nitro_speed = 118, windbreak_disable_time = 2,
  kart_crash_speed_factor = 0.35, kart_crash_min_speed = 10, kart_crash_max_speed = 60, kart_crash_min_time = 0.1,
  kart_crash_max_time = 0.4,
  wall_crash_bounce_factor = 0.25, wall_crash_speed_factor = 0.45, wall_crash_slow_factor = 0.65, wall_crash_min_bounce_speed = 4,
  wall_crash_max_bounce_speed = 18, wall_crash_min_time = 0.1, wall_crash_max_time = 0.4, wall_crash_adjust_max_angle = 60,
  crash_min_speed_to_notify_visual = 14,
  gravity = 26, toolbox_refresh_time = 3, respawn_delay_time = 1, nitro_end_time = 1.2, finish_count_time = 45, tool_roll_time = 1.4,
  begin_up_speed = 42, begin_down_speed = 55, begin_param_1 = revGrades[1], begin_param_2 = revGrades[2], begin_param_3 = revGrades[3],
  begin_param_4 = revGrades[4],
  begin_sprint_time_1 = 0.8, begin_sprint_time_2 = 1.6, begin_stop_time = 1.2, race_begin_count_time = countdownTime,
  max_player_cnt = 8, client_ctrl_send_stride = 2, server_state_update_stride = 3, max_local_move_cache_cnt = 120,
  max_remote_move_cache_cnt = 24,
  max_send_ctrl_cnt = 16, max_repredict_cnt = 90, redundancy_udp_send_times = 3, max_udp_send_list_size = 64, max_udp_pkg_cache_size = 256,
  min_udp_rtt_time = 0.02, sensitive_coefficient1 = 1, sensitive_coefficient2 = 1, reverse_run_time = 1.2, track_introduce_time = 4,
  drift_mode_k_factor = 2, drift_mode_spd_factor = 0.6, drift_mode_spd_min = 40, drift_mode_spd_score_factor = 1,
  drift_mode_score_factor = 1,
  drift_mode_normal_score_factor = 0.5, drift_mode_sker_up_factor = 12, drift_mode_sker_down_factor = 6,
  drift_mode_sker_level2 = 20, drift_mode_sker_level3 = 45, drift_mode_sker_level4 = 75, drift_mode_sker_level5 = 110,
  drift_mode_sker_param2 = 1.25, drift_mode_sker_param3 = 1.5, drift_mode_sker_param4 = 1.8, drift_mode_sker_param5 = 2.2,
  loading_tips_stay_time = 4, speed_display_scale = 1.8, combo_cd_time = 1.5, ai_combo_cd_time = 1.2, break_combo_speed = 40,
  combo_accum_scale = 0.05, max_combo_accum = 0.4, sec_nitro_total_time = 2.4, sec_nitro_max_time = 1.4, sec_nitro_min_time = 0.7,
  sec_nitro_speed_up = 4, role_skill_min_level = 2, high_fps = 60,
  loading_first_disconnect_time = 10, loading_second_disconnect_time = 30, ingame_first_disconnect_time = 3,
  ingame_second_disconnect_time = 10,
  crash_dynamic_obj_speed = 20, ai_use_tripletool_min_time = 0.8, ai_use_tripletool_max_time = 2.5,
}

-- In the order in which courses name them.
Table "RoadMatCfg" {
  {mat_id = 0, mat_type = 0},                                                                                        -- asphalt
  {mat_id = 1, mat_type = 1, nitro_time = 1.1, nitro_speed = 132},                                                   -- boost pad
  {mat_id = 2, mat_type = 2, slow_speed = 62, slow_max_acc = 12, slow_min_acc = 3},                                  -- grass
  {mat_id = 3, mat_type = 2, slow_speed = 50, slow_max_acc = 10, slow_min_acc = 2.5, spc_max_speed_angle_dumping = 0.1},  -- sand
  -- ice
  {mat_id = 4, mat_type = 3, spc_min_traction_ctrl = 0.45, spc_max_traction_ctrl = 0.3, spc_min_traction_speed = 30,
    spc_max_traction_speed = 100},
  {mat_id = 5, mat_type = 4, nitro_time = 0.9, nitro_speed = 128},                                                   -- jump pad
  {mat_id = 6, mat_type = 6},                                                                                        -- anti-gravity road
  {mat_id = 7, mat_type = 3, spc_min_traction_ctrl = 0.25, spc_max_traction_ctrl = 0.12, spc_min_traction_speed = 30,
    spc_max_traction_speed = 100},                                                                                   -- puddle
}

-- Computer drivers. Each keeps the best human company, and is content to stay `behind` him by so many metres: farther back he
-- becomes faster, farther ahead slower. Since most could go faster than that, they arrive around him, and a good driver leaves
-- more of them behind. Weights of the start are per cent.
-- _forkFlag: 0 stays on the main road, 1 takes every side road, 2 only in every other lap.
local function driver(name, behind, changes)
  return with({
    _name = name, _aiPlayerLevel = 5, _isDrift = 1, _isJumpSprint = 1, _forkFlag = 0,
    _isUseTool = 1, _useToolCD = 4, _isUseSkill = 1, _useSkillCD = 12, _isUseN2O = 1, _useN2OCD = 2,
    _isSpeedUp = 1, _speedUpDistance = behind, _speedUpValue = 0.2,
    _isSpeedDown = 1, _speedDownDistance = -behind, _speedDownValue = 0.2,
    _normal_action_distance = "0", _normal_action_id = "0", _final_action_distance = "0", _final_action_id = "0",
  }, changes)
end
local function strong(name, behind, role, kart)
  return driver(name, behind, {_beginSprintLv2 = 55, _beginSprintLv1 = 35, _beginStop = 2, _useToolCD = 2.5, _forkFlag = 1,
    _roleId = role, _kartId = kart})
end
local function middle(name, behind)
  return driver(name, behind, {_aiId = 1, _beginSprintLv2 = 25, _beginSprintLv1 = 45, _beginStop = 6, _forkFlag = 2,
    _normal_action_id = "1", _final_action_id = "1"})
end
local function weak(name, behind)
  return driver(name, behind, {_aiId = 2, _isDrift = 0, _beginSprintLv2 = 8, _beginSprintLv1 = 32, _beginStop = 12, _useToolCD = 7,
    _speedDownValue = 0.12, _normal_action_id = "2", _final_action_id = "2"})
end
Table "AIActionCfg" {
  strong("Rook", 15, 5, 4), strong("Fern", 19, 4, 1), strong("Bram", 23, 1, 3),
  middle("Suki", 18), middle("Otis", 22), middle("Pipa", 12),
  weak("Gus", 22), weak("Mika", 37), weak("Tam", 64),
  driver("Gus", 0, {_isDrift = 0, _isJumpSprint = 0, _isUseTool = 0, _isUseSkill = 0, _isUseN2O = 0, _isSpeedUp = 0, _isSpeedDown = 0,
    _beginStop = 100}),  -- in the first lesson
  weak("Gus", 40), weak("Mika", 50), weak("Tam", 60),  -- in the first race
}
-- _driftFlag: -1 never drifts, 0 only where the wheel is not enough, 1 also to earn boosts. _driftPath: a racing line instead of the
-- driver's own. _nitroUse: -1 saves its nitro, _nitroDelay is added to the pause between two.
Table "AISingleActionCfg" {
  {_driftFlag = 1, _speedUpFactor = 1, _speedDownFactor = 1},
  {_driftFlag = 1, _speedUpFactor = 1, _speedDownFactor = 1, _mistakeFlag = 1, _mistakePeriod = 16, _mistakeTime = 0.35},
  {_speedUpFactor = 1, _speedDownFactor = 1, _mistakeFlag = 1, _mistakePeriod = 9, _mistakeTime = 0.4, _nitroDelay = 1},
}
