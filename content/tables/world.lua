-- What holds for every race. Speeds are km/h, times seconds, angles degrees, lengths metres.
local world = {
  -- braking, and how fast a kart rolls backwards
  kart_brack_acc = 110, kart_brack_speed = 32, gravity = 22,

  -- slipstream: this long in the cone behind a faster friend gives a push, then nothing for a while
  wind_break_min_speed = 70, wind_break_time = 1.2, wind_break_nitro_time = 1.1, wind_break_nitro_speed = 158,
  wind_break_ticket_time = 0.4, windbreak_disable_time = 3,

  -- karts against each other
  kart_crash_speed_factor = 0.35, kart_crash_speed_dt_factor = 0.5, kart_crash_min_speed = 8, kart_crash_max_speed = 36,
  kart_crash_min_time = 0.12, kart_crash_max_time = 0.4,

  -- walls cost time and never stop anybody dead
  wall_crash_bounce_factor = 0.4, wall_crash_speed_factor = 0.82, wall_crash_slow_factor = 0.3,
  wall_crash_min_bounce_speed = 6, wall_crash_max_bounce_speed = 26, wall_crash_min_time = 0.1, wall_crash_max_time = 0.35,
  wall_crash_adjust_max_angle = 28, crash_min_speed_to_notify_visual = 10, crash_dynamic_obj_speed = 30,
  wall_fixer_process_time = 0.6, wall_fixer_bounce_speed = 14, wall_fixer_spd_dump = 0.9, wall_fixer_min_spd = 12,
  road_fixer_process_time = 0.5, road_fixer_ray_len = 4, road_fixer_min_angle = 35, road_fixer_spd_dump = 0.9,
  road_fixer_min_spd = 12,

  respawn_delay_time = 1.2, reverse_run_time = 1.5, nitro_end_time = 0.5, toolbox_refresh_time = 4, tool_roll_time = 1.6,

  -- The start gauge goes from 0 to 100 while the engine is revved. Where the needle stands at the start decides: too low is
  -- nothing, then a small push, then the perfect start, then a stall.
  race_begin_count_time = 3, begin_up_speed = 62, begin_down_speed = 80,
  begin_param_1 = 45, begin_param_2 = 70, begin_param_3 = 86, begin_param_4 = 100,
  begin_sprint_time_1 = 0.8, begin_sprint_time_2 = 1.6, begin_stop_time = 0.9,

  track_introduce_time = 5, finish_count_time = 20, max_player_cnt = 8, role_skill_min_level = 2,
  loading_tips_stay_time = 4, speed_display_scale = 1.4, high_fps = 60,

  -- races over a network
  client_ctrl_send_stride = 2, server_state_update_stride = 4, max_local_move_cache_cnt = 120, max_remote_move_cache_cnt = 30,
  max_send_ctrl_cnt = 16, max_repredict_cnt = 60, redundancy_udp_send_times = 2, max_udp_send_list_size = 64,
  max_udp_pkg_cache_size = 64, min_udp_rtt_time = 0.02,
  loading_first_disconnect_time = 10, loading_second_disconnect_time = 30,
  ingame_first_disconnect_time = 3, ingame_second_disconnect_time = 12,

  -- points for drifting
  drift_mode_k_factor = 1, drift_mode_spd_factor = 0.5, drift_mode_spd_min = 50, drift_mode_spd_score_factor = 0.1,
  drift_mode_score_factor = 1, drift_mode_normal_score_factor = 0.5, drift_mode_sker_up_factor = 1,
  drift_mode_sker_down_factor = 0.6,
  drift_mode_sker_level2 = 300, drift_mode_sker_level3 = 800, drift_mode_sker_level4 = 1600, drift_mode_sker_level5 = 3000,
  drift_mode_sker_param2 = 1.2, drift_mode_sker_param3 = 1.5, drift_mode_sker_param4 = 2, drift_mode_sker_param5 = 3,

  -- boosts in a row, and the second push of a speed race
  combo_cd_time = 2.5, ai_combo_cd_time = 2.5, break_combo_speed = 45, combo_accum_scale = 0.02, max_combo_accum = 0.2,
  sec_nitro_total_time = 2, sec_nitro_max_time = 1.6, sec_nitro_min_time = 0.6, sec_nitro_speed_up = 12,

  ai_use_tripletool_min_time = 0.8, ai_use_tripletool_max_time = 2.5,

  sensitive_coefficient1 = 0.6, sensitive_coefficient2 = 0.5,
}

-- How the power score rates a kart with driver and wheels: 13 values, each between what counts as 0 and as 100. Where less
-- is better, the larger number stands for 0.
local function rated(weight, zero, hundred) return {weight = weight, min_value = zero, max_value = hundred} end
local weights = {
  rated(1.2, 45, 85),    -- steering
  rated(2.5, 122, 142),  -- top speed
  rated(1, 146, 166),    -- drift boost speed
  rated(2, 46, 82),      -- acceleration
  rated(0.8, 0.1, 0.6),  -- off the road
  rated(1, 4.5, 8.5),    -- grip
  rated(1, 0.5, 0.9),    -- first boost
  rated(1, 0.9, 1.5),    -- second boost
  rated(0.8, 60, 36),    -- turn for the first boost
  rated(0.8, 125, 80),   -- turn for the second boost
  rated(0.8, 0.1, 0.2),  -- charge, blue
  rated(0.8, 0.18, 0.34),-- charge, red
  rated(1.3, 2, 3.2),    -- charged nitro
}

return {
  WorldGlobalCfg = world,
  ScoreWeightCfg = weights,
  ScoreSectionCfg = {
    b_floor = 0, b_plus_floor = 28, a_minus_floor = 33, a_floor = 37, a_plus_floor = 41, s_minus_floor = 45, s_floor = 49,
    s_plus_floor = 53, ss_minus_floor = 58, ss_floor = 64, ss_plus_floor = 72,
  },
}
